/*
 * Imitates PayPal's approval flow with payments held in memory. createPayment hands out a token,
 * the pages from createRoutes let the payer answer under that token and lead back to the app, and
 * capture then completes the payment. They share one map, so the routes must come from the same
 * PayPal object that created the payment.
 */
import { randomUUID } from 'node:crypto'
import { Hono } from 'hono'
import { refuse } from './protocol'

interface Payment {
  orderId: number
  name: string
  /** The amount to display, such as "3,354.00 USD". */
  price: string
  isPhone: boolean
  /**
   * Moves only forward: from open to approved when the payer agrees, then to captured when capture
   * succeeds.
   */
  state: 'open' | 'approved' | 'captured'
}

const escapeHtml = (text: string) => text.replace(/[&<>"]/g, letter => `&#${letter.charCodeAt(0)};`)

const renderPage = (
  content: string,
) => `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>PayPal</title>
<style>
  body { display: grid; gap: 16px; max-width: 360px; margin: 12vh auto; padding: 0 24px; font: 17px system-ui; text-align: center }
  h1 { margin: 0; color: #003087; font-size: 28px; font-style: italic }
  p { margin: 0 } b { display: block; font-size: 32px }
  a { padding: 14px; border-radius: 99px; color: #003087; text-decoration: none; font-weight: 600 }
  a.main { background: #ffc439; color: #111 }
</style><h1>PayPal</h1>${content}`

/** A simulated PayPal: a page that requests the payer's approval and returns to the app. */
export class PayPal {
  private readonly payments = new Map<string, Payment>()

  /** Creates a payment and returns its token. */
  createPayment(payment: Omit<Payment, 'state'>) {
    const token = `EC-${randomUUID().slice(0, 13).toUpperCase()}`
    this.payments.set(token, { ...payment, state: 'open' })
    return token
  }

  /** Completes an approved payment; possible only once. */
  capture(token: string, orderId: number) {
    const payment = this.payments.get(token)
    // An unknown token gives undefined here, which differs from any order id, so it is refused
    // just like the token of another order.
    if (payment?.orderId !== orderId) return refuse('PayPal does not know this payment')
    if (payment.state === 'open') return refuse('The payer has not agreed to this payment')
    if (payment.state === 'captured') return refuse('This payment has been taken already')
    payment.state = 'captured'
  }

  createRoutes() {
    const pages = new Hono()
    pages.get('/:token/:answer?', context => {
      const { token, answer } = context.req.param()
      const payment = this.payments.get(token)
      if (!payment) return context.notFound()
      const { orderId, name, price, isPhone } = payment
      if (!answer) {
        return context.html(
          renderPage(`<p>${escapeHtml(name)}<b>${escapeHtml(price)}</b></p><a class="main" href="${token}/pay">Pay</a><a href="${token}/cancel">Cancel</a>
<a href="#closed" onclick="close(); document.body.textContent = 'You can close this page now.'">Close without answer</a>`),
        )
      }
      // Any answer but "pay" counts as a cancellation, which leaves the payment's state as it was.
      const isApproved = answer === 'pay'
      // Only an open payment changes, so opening the pay link again after the capture does not
      // make the payment capturable a second time.
      if (isApproved && payment.state === 'open') payment.state = 'approved'
      const back = `internalOrderId=${orderId}&token=${token}${isApproved ? '' : '&status=cancelled'}`
      return context.redirect(isPhone ? `tesmira://paypal/callback?${back}` : `/#/pages/paypal/callback/index?${back}`)
    })
    return pages
  }
}
