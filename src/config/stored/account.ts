import type { CountryRecord } from '@/api/country'
import type { Json } from './core'

/** What sign-in keeps of its user. */
export interface AccountOfUser {
  /** Calling code and account that a code was last asked for. */
  phoneCode: string
  /** The calling code last chosen for a new phone. */
  bindPhoneCode: Json<CountryRecord>
}

/** What sign-in keeps, whoever uses the phone. */
export interface AccountOfPhone {
  /** The page to open after a sign-in; empty means Home. */
  login_back_url: string
  /** The referrer's user id. */
  spread: string
  has_registered: boolean
  /** Who was signed in last: the phone still holds their things. */
  lastUid: number | string
  /** The country that stood first when the user had chosen none. */
  defaultCountry: Json<CountryRecord>
  /** This phone's names for the puzzle service. */
  slider: string
  point: string
  areaPhoneCode: string
}

/** What sign-in keeps until the sign-in ends. */
export interface AccountOfSignIn {
  /** The phone's services that hold something of the user since they signed in through them. */
  signInServices: ('apple' | 'google' | 'facebook')[]
}
