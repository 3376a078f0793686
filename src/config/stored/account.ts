import type { CountryRecord } from '@/api/country'
import type { Json } from './core'

/** Sign-in data of one user. */
export interface AccountOfUser {
  /** Calling code and account for which a verification code was last requested. */
  phoneCode: string
  /** The last calling code chosen for a new phone number. */
  bindPhoneCode: Json<CountryRecord>
}

/** Sign-in data of the device, independent of the user. */
export interface AccountOfPhone {
  /** The page to open after a sign-in; empty for Home. */
  login_back_url: string
  /** The referrer's user id. */
  spread: string
  has_registered: boolean
  /** The last signed-in user, whose data is still on the phone. */
  lastUid: number | string
  /** The first country of the list, used while the user has not chosen one. */
  defaultCountry: Json<CountryRecord>
  /** Ids of this phone for the captcha service. */
  slider: string
  point: string
  areaPhoneCode: string
}

/** Sign-in data that is deleted on sign-out. */
export interface AccountOfSignIn {
  /** Sign-in services that hold a session of the user and must be signed out too. */
  signInServices: ('apple' | 'google' | 'facebook')[]
}
