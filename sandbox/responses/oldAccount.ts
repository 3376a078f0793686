import { createPasswordFields } from '../people'
import { refuse, type Call } from '../protocol'
import { allowGuests, type Feature } from '../world'

/** Requests of the older account screens, which identify phones without a country code. */
const oldAccount: Feature = world => {
  const findPerson = (phone: string) => world.people.find(({ record }) => record.phone === phone)

  /** Returns the calling code of the phone to which the code was sent. */
  function verifyCode(phone: string, code: unknown) {
    const recipient = world.codes.findRecipient(phone) ?? phone
    world.codes.verify(recipient, code)
    return /^\+(\d+) /.exec(recipient)?.[1] ?? '86'
  }

  function changePhone({ uid, body: { phone, captcha } }: Call) {
    if ((findPerson(phone)?.record.uid ?? uid) !== uid) refuse('Another account uses this already')
    Object.assign(world.person(uid)!.record, { phone, phoneCode: verifyCode(phone, captcha) })
  }

  return {
    'GET verify/code/key': allowGuests(() => ({ key: 'no picture asked for' })),
    'POST register/reset': allowGuests(({ body }) => {
      const person = findPerson(body.account) ?? refuse('There is no account with this phone number yet')
      verifyCode(body.account, body.captcha)
      if (!body.password) refuse('Please choose a password')
      Object.assign(person, createPasswordFields(body.password))
    }),
    'POST login/phone': allowGuests(({ body }) => {
      const { record } = findPerson(body.phone) ?? refuse('There is no account with this phone number yet')
      verifyCode(body.phone, body.captcha)
      return { token: world.signIn(record.uid), uid: record.uid }
    }),
    'POST user/phone/verify': ({ body }) => void verifyCode(body.phone, body.captcha),
    'POST user/phone/bind': changePhone,
    'POST user/phone/change': changePhone,
  }
}

export default oldAccount
