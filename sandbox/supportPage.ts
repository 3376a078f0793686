import { getAppText } from './words'

/** Names of the frequently asked questions in the app's texts. */
const QUESTIONS = ['howToTrackOrder', 'shippingTime', 'returnPolicy', 'paymentMethods', 'productQuality']

/** The customer service web page. Signed-in users use the chat in the app instead. */
export function renderSupportPage(language: string) {
  const getText = (key: string) => getAppText(`help.${key}`, language)
  const isRightToLeft = /^(ar|fa|ur)/.test(language)
  const questions = QUESTIONS.map(
    name => `<details><summary>${getText(`faqs.${name}`)}</summary><p>${getText(`faqs.${name}Answer`)}</p></details>`,
  )
  return `<!doctype html><html lang="${language.slice(0, 2)}" dir="${isRightToLeft ? 'rtl' : 'ltr'}"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${getText('contactSupport')}</title>
<style>body{margin:64px auto 24px;max-width:640px;font:17px/1.6 system-ui,sans-serif;color:#282828}h1,p,details{margin:16px 20px}h1{font-size:26px;line-height:1.25}summary{padding-block:8px;font-weight:600}p{color:#616875}a{color:#0b7a43}</style>
<h1>${getText('faq')}</h1>${questions.join('')}<p>${getText('needMoreHelp')} <a dir="ltr" href="mailto:support@tesmira.example">support@tesmira.example</a></p></html>`
}
