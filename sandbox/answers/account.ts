/*
 * Signs users in and registers them, by password, by a code sent to them or through an external
 * service. Phone numbers and email addresses are both reduced to one name, which is the key for
 * finding accounts, sent codes and prepared salts. Requests therefore come in pairs that must
 * yield the same name: precheck before a password, send before a code. Each successful way ends in
 * `enter`, which returns a new token with the uid.
 */
import { generateSalt } from '../../src/utils/form/password'
import { thank } from '../friends'
import { withPassword, type Person } from '../people'
import { Raw, refuse, type Call } from '../protocol'
import { open, type Feature, type World } from '../world'

/**
 * One wording for an unknown account and for a wrong password.
 */
const WRONG = 'The account or the password is not correct'

/** Returns "+60 123456789", or the email address in lower case. */
const nameOf = ({ phoneCode, phone, email }: { phoneCode?: string; phone?: string; email?: string }) => (phone ? `+${phoneCode} ${phone}` : (email ?? '').toLowerCase())

const account: Feature = world => {
  /** Salts sent for accounts that do not exist yet. */
  const newSalts = new Map<string, string>()

  // Someone with both a phone number and an email address is found by either. The test for an
  // empty name keeps input without both from matching an account that has neither.
  const find = (name: string) => world.people.find(({ record }) => name && [nameOf(record), nameOf({ email: record.email })].includes(name))
  const mustFind = (name: string) => find(name) ?? refuse('There is no account with this phone number or e-mail address yet')
  const typed = ({ account, phoneCode }: Call['body']) => nameOf(account?.includes('@') ? { email: account } : { phone: account, phoneCode })
  const enter = ({ record }: Person) => ({ token: world.signIn(record.uid), uid: record.uid })

  /** Sends a code to the account and returns a message for the user. */
  function send(name: string, data: unknown = null) {
    world.codes.send(name)
    return new Raw({ code: 200, message: `The code is on its way to ${name}`, data })
  }

  function solved(proof: unknown) {
    if (!world.puzzles.spend(proof)) refuse('Please solve the puzzle again')
  }

  function register(name: string, { code, password, inviteCode }: Call['body'], contact: Partial<Person['record']>) {
    // Checked before the code is used, so a name that is taken does not reach world.codes.
    if (find(name)) refuse('This account exists already, please sign in')
    world.codes.use(name, code)
    const salt = newSalts.get(name)
    // With a salt from the precheck, the password is stored exactly as it was sent, next to that
    // salt. Without one, withPassword creates both values.
    return enter(addPerson(world, salt ? { salt, password } : withPassword(password), contact, inviteCode))
  }

  /** Users of external sign-in services, by the service's id. */
  const known = new Map<string, Person>()
  function throughService(name: string, token: unknown, nickname?: string) {
    if (!token) refuse('The sign-in service did not confirm you')
    // The service's name is part of the key, so equal ids of two services stay apart. A new
    // account gets a random password that is not returned, so its owner comes back through the
    // service.
    const person = known.get(name) ?? addPerson(world, withPassword(generateSalt()), { nickname })
    known.set(name, person)
    return enter(person)
  }

  return {
    'POST login/precheck': open(({ body }) => mustFind(typed(body)).salt),
    'POST login': open(({ body }) => {
      const person = find(typed(body))
      return person?.password === body.password ? enter(person!) : refuse(WRONG)
    }),
    'POST login/sms/send': open(({ body }) => {
      // Puzzle, account and only then the code: nothing is sent unless the first two succeed.
      solved(body.captchaCode)
      mustFind(nameOf(body))
      return send(nameOf(body))
    }),
    'POST login/mobile': open(({ body }) => {
      world.codes.use(nameOf(body), body.captcha)
      return enter(mustFind(nameOf(body)))
    }),
    'POST email/login/send': open(({ body }) => {
      solved(body.captchaCode)
      mustFind(nameOf(body))
      return send(nameOf(body))
    }),
    'POST login/email/code': open(({ body }) => {
      world.codes.use(nameOf(body), body.captcha)
      return enter(mustFind(nameOf(body)))
    }),

    'POST apple/login': open(({ body }) => throughService(`apple ${body.openId}`, body.identityToken, body.fullName?.givenName)),
    'POST google/login': open(({ body }) => throughService(`google ${body.openid}`, body.accessToken)),
    'POST facebook/login': open(({ body }) => throughService(`facebook ${body.openid}`, body.accessToken)),
    'POST wechat/login': open(({ body }) => throughService('wechat', body.code)),

    'POST register/sms/send': open(({ body }) => {
      solved(body.captchaCode)
      // The reverse of the login routes: here the name must still be free.
      if (find(nameOf(body))) refuse('This phone number has an account already, please sign in')
      return send(nameOf(body))
    }),
    'POST register/email/send': open(({ body }) => {
      solved(body.captchaCode)
      if (find(nameOf(body))) refuse('This e-mail address has an account already, please sign in')
      return send(nameOf(body))
    }),
    'POST register/precheck': open(({ body }) => {
      const salt = generateSalt()
      newSalts.set(typed(body), salt)
      return salt
    }),
    'POST register/mobile': open(({ body }) => {
      // This request calls the number phoneNumber, but nameOf and the record expect phone.
      const { phoneCode, phoneNumber: phone } = body
      return register(nameOf({ phoneCode, phone }), body, { phoneCode, phone })
    }),
    'POST register/email': open(({ body }) => register(nameOf(body), body, { email: body.email, nickname: body.email.split('@')[0] })),

    'POST user/invite/bind': ({ uid, body }) => {
      const [person, inviter] = [world.person(uid)!, world.people.find(({ inviteCode }) => inviteCode === body.inviteCode)]
      // One's own code gets the same answer as an unknown one.
      if (!inviter || inviter === person) return refuse('This invite code does not exist')
      if (person.referrer) return refuse('You have used an invite code already')
      thank(world, person, inviter.record.uid)
    },

    'POST register/verify': open(({ body }) => {
      const { phone, phoneCode = '86' } = body
      // Returns a new salt with the message; user/password accepts a salt together with the
      // password made for it.
      return send(nameOf({ phone, phoneCode }), generateSalt())
    }),
    'POST user/password': ({ uid, body }) => {
      world.codes.use(nameOf({ phoneCode: body.phoneCode, phone: body.account }), body.captcha)
      // Both change together, because login/precheck hands out the salt and login compares the
      // password that belongs to it.
      Object.assign(world.person(uid)!, { salt: body.salt, password: body.password })
    },
  }
}

function addPerson(world: World, password: Pick<Person, 'salt' | 'password'>, contact: Partial<Person['record']>, inviteCode?: string) {
  // One above the highest uid: after 1007 comes 1008, with the invite code TES1008. The list must
  // not be empty, since Math.max without arguments is -Infinity.
  const uid = Math.max(...world.people.map(({ record }) => record.uid)) + 1
  // The contact data overrides the defaults, and uid comes last so that nothing can override it.
  const person: Person = {
    ...password,
    inviteCode: `TES${uid}`,
    record: { nickname: `Tesmira ${uid}`, avatar: '', email: '', integral: 0, nowMoney: 0, isComplete: false, ...contact, uid },
  }
  // Searched before the new person is added, so nobody can be their own inviter. An unknown code
  // is ignored here, whereas user/invite/bind refuses it.
  const inviter = world.people.find(known => inviteCode && known.inviteCode === inviteCode)
  world.people.push(person)
  if (inviter) thank(world, person, inviter.record.uid)
  return person
}

export default account
