/*
 * Lets a signed-in user confirm an e-mail address or phone number and bind it to the account. The
 * steps build on each other: a code is sent, the right code is exchanged for a ticket, and the
 * ticket allows one binding.
 */
import { randomUUID } from 'node:crypto'
import { refuse, type Call } from '../protocol'
import type { Feature } from '../world'

/** Separates the country calling code from the number: two codes have one digit, all others two or three. */
const CALLING_CODE = /^(1|7|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3})(\d+)$/

const verification: Feature = world => {
  const tickets = new Map<string, string>()

  const parseContact = ({ type, value }: Call['body']) => {
    if (type === 'EMAIL') return { email: String(value) }
    // For 971501234567 no shorter code fits, so the code is 971 and the number 501234567.
    const [, phoneCode, phone] = CALLING_CODE.exec(value) ?? refuse('This is no phone number')
    return { phoneCode, phone }
  }
  // All fields must match, so a phone number is found only together with its calling code.
  const findOwner = (contact: object) =>
    world.people.find(({ record }) => Object.entries(contact).every(([key, value]) => record[key as 'phone'] === value))

  return {
    'POST auth/verify/send-code': ({ uid, body }) => {
      const ownerId = findOwner(parseContact(body))?.record.uid
      // A new contact must not belong to anyone yet; in any other scene it must be the user's own.
      if (body.scene === 'BIND_NEW' && ownerId !== undefined)
        refuse(ownerId === uid ? 'This is your account already' : 'Another account uses this already')
      if (body.scene !== 'BIND_NEW' && ownerId !== uid) refuse('This does not belong to your account')
      world.codes.send(body.value)
    },
    'POST auth/verify/check-code': ({ body }) => {
      world.codes.verify(body.value, body.code)
      const ticket = randomUUID()
      tickets.set(ticket, body.value)
      return { ticket }
    },
    'POST auth/verify/bind': ({ uid, body }) => {
      // A ticket is valid only for the value that was verified, and it is deleted on use.
      if (tickets.get(body.ticket) !== body.value) refuse('Please verify this account again')
      tickets.delete(body.ticket)
      Object.assign(world.person(uid)!.record, parseContact(body))
    },
  }
}

export default verification
