import type { CountryRecord } from '@/api/country'
import type { Json } from './core'

/** Stored data of one user for signing in. */
export interface AccountOfUser {
  /**
   * The calling code and the account for which a verification code was last requested, joined without a separator. The
   * app never reads this entry.
   */
  phoneCode: string
  /** The last calling code chosen for a new phone number. */
  bindPhoneCode: Json<CountryRecord>
  /** Id of the user whose link has brought this user to the app, until the server has accepted it. */
  referrer: string
}

/** Stored data for signing in that stays when another user signs in. */
export interface AccountOfPhone {
  /** URL of the page to open after a sign-in. Without it, the user returns to the page before the sign-in screens. */
  login_back_url: string
  /** Id of the user whose link has opened the app, until somebody has signed in. Then it is stored as `referrer`. */
  spread: string
  /** Set when a user has registered on this phone. The app never reads it. */
  has_registered: boolean
  /** The last signed-in user, whose data is still on the phone. */
  lastUid: number | string
  /**
   * The first country of the list. The sign-in screens show its calling code if there is no `DEFAULT_COUNTRY`. The app
   * never reads this entry.
   */
  defaultCountry: Json<CountryRecord>
  /** Id of this phone, sent when it requests a captcha. */
  slider: string
  /** The same for another kind of captcha, which the app does not use. */
  point: string
  /** Sent when the phone requests a captcha. The app never writes it. */
  areaPhoneCode: string
}

/** Stored data for signing in that is deleted when the user signs out. */
export interface AccountOfSignIn {
  /** Services with whose account the user has signed in. `signOut` signs them out of these too. */
  signInServices: ('apple' | 'google' | 'facebook')[]
}
