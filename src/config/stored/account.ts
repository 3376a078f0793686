import type { CountryRecord } from '@/api/country'
import type { Json } from './core'

/** What sign-in keeps in the phone's storage. */
export interface StoredByAccount {
  /** The page to open after a sign-in; empty means Home. */
  login_back_url: string
  /** The referrer's user id. */
  spread: string
  has_registered: boolean
  /** The phone's services that hold something of the user since they signed in through them. */
  signInServices: ('apple' | 'google' | 'facebook')[]
  /** Who was signed in last: the phone still holds their things. */
  lastUid: number | string
  /** Calling code and account that a code was last asked for. */
  phoneCode: string
  /** The country that stood first when the user had chosen none. */
  defaultCountry: Json<CountryRecord>
  /** The calling code last chosen for a new phone. */
  bindPhoneCode: Json<CountryRecord>
  /** This phone's names for the puzzle service. */
  slider: string
  point: string
  areaPhoneCode: string
}
