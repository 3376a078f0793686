/** What sign-in keeps in the phone's storage. */
export interface StoredByAccount {
  /** The page to open after a sign-in; empty means Home. */
  login_back_url: string
  /** The referrer's user id. */
  spread: string
}
