/*
 * Answers the requests for registering, signing in, binding an invite code and changing a
 * password. An account name such as "+60 123456789" links the steps: people are looked up by it,
 * codes are sent and verified under it, and `newSalts` keeps registration salts by it. A client
 * therefore asks for a code or salt first and must give the same account again when using it.
 * Registration and external services both create people through `addPerson`.
 */
import { generateSalt } from '../../src/utils/form/password'
import { rewardInvitation } from '../friends'
import { createPasswordFields, type Person } from '../people'
import { RawResponse, refuse, type Call } from '../protocol'
import { allowGuests, type Feature, type World } from '../world'

const WRONG_PASSWORD_TEXT = 'The account or the password is not correct'

/** Returns "+60 123456789", or the email address in lower case. */
const toAccountName = ({ phoneCode, phone, email }: { phoneCode?: string; phone?: string; email?: string }) =>
  phone ? `+${phoneCode} ${phone}` : (email ?? '').toLowerCase()

const account: Feature = world => {
  /** Password salts sent to people who are about to register, by account name. */
  const newSalts = new Map<string, string>()

  // Someone with both a phone and an email is found by either, as each record yields two names.
  // The check on `name` makes an empty one find nobody; otherwise it would match people recorded
  // without an email.
  const findPerson = (name: string) =>
    world.people.find(
      ({ record }) => name && [toAccountName(record), toAccountName({ email: record.email })].includes(name),
    )
  const requirePerson = (name: string) =>
    findPerson(name) ?? refuse('There is no account with this phone number or e-mail address yet')
  // An "@" anywhere makes it an email, put in lower case; otherwise "123456789" with phone code
  // "60" becomes "+60 123456789". A missing account ends as an empty name.
  const getTypedAccount = ({ account, phoneCode }: Call['body']) =>
    toAccountName(account?.includes('@') ? { email: account } : { phone: account, phoneCode })
  const signIn = ({ record }: Person) => ({ token: world.signIn(record.uid), uid: record.uid })

  /** Sends a code to the account and returns a message for the user. */
  function sendCode(name: string, data: unknown = null) {
    world.codes.send(name)
    return new RawResponse({ code: 200, message: `The code is on its way to ${name}`, data })
  }

  function requireCaptcha(token: unknown) {
    if (!world.puzzles.useToken(token)) refuse('Please solve the puzzle again')
  }

  function register(name: string, { code, password, inviteCode }: Call['body'], contact: Partial<Person['record']>) {
    if (findPerson(name)) refuse('This account exists already, please sign in')
    world.codes.verify(name, code)
    // With a salt from register/precheck the password is stored as it came, beside that salt;
    // without one, `createPasswordFields` supplies both fields.
    const salt = newSalts.get(name)
    return signIn(addPerson(world, salt ? { salt, password } : createPasswordFields(password), contact, inviteCode))
  }

  /** Users of external sign-in services, by the service's id. */
  const externalUsers = new Map<string, Person>()
  function signInWithService(name: string, token: unknown, nickname?: string) {
    if (!token) refuse('The sign-in service did not confirm you')
    // The first sign-in creates the person with a generated password; later ones find the same
    // person in the map, so `nickname` counts just once.
    const person = externalUsers.get(name) ?? addPerson(world, createPasswordFields(generateSalt()), { nickname })
    externalUsers.set(name, person)
    return signIn(person)
  }

  return {
    'POST login/precheck': allowGuests(({ body }) => requirePerson(getTypedAccount(body)).salt),
    'POST login': allowGuests(({ body }) => {
      // Nothing is hashed here: the sent password must already equal the stored one. `findPerson`
      // doesn't refuse, so an unknown account gets the same text as a wrong password.
      const person = findPerson(getTypedAccount(body))
      return person?.password === body.password ? signIn(person!) : refuse(WRONG_PASSWORD_TEXT)
    }),
    'POST login/sms/send': allowGuests(({ body }) => {
      requireCaptcha(body.captchaCode)
      requirePerson(toAccountName(body))
      return sendCode(toAccountName(body))
    }),
    'POST login/mobile': allowGuests(({ body }) => {
      // `captcha` is the code from login/sms/send, whereas `captchaCode` there is the puzzle
      // token. Both requests must produce the same account name.
      world.codes.verify(toAccountName(body), body.captcha)
      return signIn(requirePerson(toAccountName(body)))
    }),
    'POST email/login/send': allowGuests(({ body }) => {
      requireCaptcha(body.captchaCode)
      requirePerson(toAccountName(body))
      return sendCode(toAccountName(body))
    }),
    'POST login/email/code': allowGuests(({ body }) => {
      world.codes.verify(toAccountName(body), body.captcha)
      return signIn(requirePerson(toAccountName(body)))
    }),

    'POST apple/login': allowGuests(({ body }) =>
      signInWithService(`apple ${body.openId}`, body.identityToken, body.fullName?.givenName),
    ),
    'POST google/login': allowGuests(({ body }) => signInWithService(`google ${body.openid}`, body.accessToken)),
    'POST facebook/login': allowGuests(({ body }) => signInWithService(`facebook ${body.openid}`, body.accessToken)),
    'POST wechat/login': allowGuests(({ body }) => signInWithService('wechat', body.code)),

    'POST register/sms/send': allowGuests(({ body }) => {
      requireCaptcha(body.captchaCode)
      if (findPerson(toAccountName(body))) refuse('This phone number has an account already, please sign in')
      return sendCode(toAccountName(body))
    }),
    'POST register/email/send': allowGuests(({ body }) => {
      requireCaptcha(body.captchaCode)
      if (findPerson(toAccountName(body))) refuse('This e-mail address has an account already, please sign in')
      return sendCode(toAccountName(body))
    }),
    'POST register/precheck': allowGuests(({ body }) => {
      const salt = generateSalt()
      // `register` reads the salt back under this name; a repeated precheck replaces it, so the
      // latest salt counts.
      newSalts.set(getTypedAccount(body), salt)
      return salt
    }),
    'POST register/mobile': allowGuests(({ body }) => {
      const { phoneCode, phoneNumber: phone } = body
      return register(toAccountName({ phoneCode, phone }), body, { phoneCode, phone })
    }),
    'POST register/email': allowGuests(({ body }) =>
      register(toAccountName(body), body, { email: body.email, nickname: body.email.split('@')[0] }),
    ),

    'POST user/invite/bind': ({ uid, body }) => {
      const [person, inviter] = [
        world.person(uid)!,
        world.people.find(({ inviteCode }) => inviteCode === body.inviteCode),
      ]
      if (!inviter || inviter === person) return refuse('This invite code does not exist')
      if (person.referrer) return refuse('You have used an invite code already')
      rewardInvitation(world, person, inviter.record.uid)
    },

    'POST register/verify': allowGuests(({ body }) => {
      const { phone, phoneCode = '86' } = body
      return sendCode(toAccountName({ phone, phoneCode }), generateSalt())
    }),
    'POST user/password': ({ uid, body }) => {
      world.codes.verify(toAccountName({ phoneCode: body.phoneCode, phone: body.account }), body.captcha)
      // Salt and password change together, because login/precheck hands out the salt stored beside
      // the password.
      Object.assign(world.person(uid)!, { salt: body.salt, password: body.password })
    },
  }
}

function addPerson(
  world: World,
  password: Pick<Person, 'salt' | 'password'>,
  contact: Partial<Person['record']>,
  inviteCode?: string,
) {
  // Needs at least one person in the world, as `Math.max` of nothing is -Infinity. With 7 as the
  // highest uid, the newcomer gets uid 8 and invite code TES8.
  const uid = Math.max(...world.people.map(({ record }) => record.uid)) + 1
  // `contact` comes after the defaults so that its fields win, and `uid` comes last so that
  // `contact` can't replace it.
  const person: Person = {
    ...password,
    inviteCode: `TES${uid}`,
    record: {
      nickname: `Tesmira ${uid}`,
      avatar: '',
      email: '',
      integral: 0,
      nowMoney: 0,
      isComplete: false,
      ...contact,
      uid,
    },
  }
  // Searched before the newcomer is added, so nobody is invited by their own new code. Without an
  // invite code the search finds no one.
  const inviter = world.people.find(person => inviteCode && person.inviteCode === inviteCode)
  world.people.push(person)
  if (inviter) rewardInvitation(world, person, inviter.record.uid)
  return person
}

export default account
