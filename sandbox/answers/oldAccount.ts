/*
 * Resets passwords, signs in and changes phones by phone number and code. The code is passed to
 * world.codes through use in each of these, and accounts are found by the bare phone number in
 * world.people.
 */
import { withPassword } from '../people'
import { refuse, type Call } from '../protocol'
import { open, type Feature } from '../world'

/** Requests of the older account screens, which identify phones without a country code. */
const oldAccount: Feature = world => {
  const find = (phone: string) => world.people.find(({ record }) => record.phone === phone)
  // A phone for which addressOf knows no address is passed on as it is.
  const use = (phone: string, code: unknown) => world.codes.use(world.codes.addressOf(phone) ?? phone, code)

  function takeOver({ uid, body }: Call) {
    // Comes before the change, so a refusal here leaves the record untouched.
    use(body.phone, body.captcha)
    Object.assign(world.person(uid)!.record, { phone: body.phone, phoneCode: '86' })
  }

  return {
    'GET verify/code/key': open(() => ({ key: 'no picture asked for' })),
    'POST register/reset': open(({ body }) => {
      // An unknown phone is refused before the code is touched.
      const person = find(body.account) ?? refuse('There is no account with this phone number yet')
      use(body.account, body.captcha)
      if (!body.password) refuse('Please choose a password')
      Object.assign(person, withPassword(body.password))
    }),
    'POST login/phone': open(({ body }) => {
      const { record } = find(body.phone) ?? refuse('There is no account with this phone number yet')
      use(body.phone, body.captcha)
      return { token: world.signIn(record.uid), uid: record.uid }
    }),
    'POST user/phone/verify': ({ body }) => use(body.phone, body.captcha),
    'POST user/phone/bind': takeOver,
    'POST user/phone/change': takeOver,
  }
}

export default oldAccount
