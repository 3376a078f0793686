import { randomInt } from 'node:crypto'
import { refuse } from './protocol'

const LASTS = 300_000

/** One-time codes "sent" to a phone or email address: printed on the console, valid for five minutes and one use. */
export class Codes {
  private readonly sent = new Map<string, { code: string; until: number }>()

  constructor(private readonly say: (line: string) => void) {}

  send(to: string) {
    const code = String(randomInt(1_000_000)).padStart(6, '0')
    this.sent.set(to, { code, until: Date.now() + LASTS })
    this.say(`Code for ${to}: ${code}`)
  }

  /** Returns the valid code for a phone number or email address. */
  last(to: string) {
    return this.sent.get(to)?.code
  }

  /** Returns the full phone number, with its country code, to which the latest code was sent. */
  addressOf(number: string) {
    return [...this.sent.keys()].findLast(address => address.endsWith(` ${number}`))
  }

  use(to: string, code: unknown) {
    const sent = this.sent.get(to)
    if (sent && sent.until < Date.now()) refuse('This code has expired, please ask for a new one')
    if (!sent || sent.code !== code) refuse('The verification code is not correct')
    this.sent.delete(to)
  }
}
