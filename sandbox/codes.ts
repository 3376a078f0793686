import { randomInt } from 'node:crypto'
import { refuse } from './protocol'

const LIFETIME_MS = 300_000

/** One-time codes "sent" to a phone or email address: printed on the console, valid for five minutes and one use. */
export class OneTimeCodes {
  private readonly sent = new Map<string, { code: string; until: number }>()

  constructor(private readonly log: (line: string) => void) {}

  send(to: string) {
    const code = String(randomInt(1_000_000)).padStart(6, '0')
    this.sent.set(to, { code, until: Date.now() + LIFETIME_MS })
    this.log(`Code for ${to}: ${code}`)
  }

  /** Returns the valid code for a phone number or email address. */
  last(to: string) {
    return this.sent.get(to)?.code
  }

  /** Returns the full address, such as "+60 123456789", to which the latest code for this phone number was sent. */
  findRecipient(number: string) {
    return [...this.sent.keys()].findLast(address => address.endsWith(` ${number}`))
  }

  verify(to: string, code: unknown) {
    const sent = this.sent.get(to)
    if (sent && sent.until < Date.now()) refuse('This code has expired, please ask for a new one')
    if (!sent || sent.code !== code) refuse('The verification code is not correct')
    this.sent.delete(to)
  }
}
