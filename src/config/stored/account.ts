import type { CountryRecord } from '@/api/country'
import type { Json } from './core'

/** Stored data of one user for signing in. */
export interface AccountOfUser {
  /** The phone number, with calling code, for which a verification code was last requested. */
  phoneCode: string
  /** The last calling code chosen for a new phone number. */
  bindPhoneCode: Json<CountryRecord>
}

/** Stored data for signing in that stays when another user signs in. */
export interface AccountOfPhone {
  /** The page to open after a sign-in; empty for Home. */
  login_back_url: string
  /** Id of the user whose link has brought this user to the app, until the server knows it. */
  spread: string
  has_registered: boolean
  /** The last signed-in user, whose data is still on the phone. */
  lastUid: number | string
  /** The first country of the list, used while the user has not chosen one. */
  defaultCountry: Json<CountryRecord>
  /** Ids that this phone sends with each captcha. */
  slider: string
  point: string
  areaPhoneCode: string
}

/** Stored data for signing in that is deleted when the user signs out. */
export interface AccountOfSignIn {
  /** Services with whose account the user has signed in. `signOut` signs them out of these too. */
  signInServices: ('apple' | 'google' | 'facebook')[]
}
