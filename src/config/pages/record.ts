import type { TextKey } from '@/locale/english'

/** The configuration of one screen. Its file is `src` + path + `.vue`. */
export interface PageRecord {
  /** One of the five tabs: shown by switching tabs, never opened on top of another screen. */
  tab?: true
  /** Colour of the standard title bar; screens without one have their own header. */
  titleBar?: 'green' | 'white'
  /** Colour of the status bar's text on screens with their own header; white by default. */
  text?: 'black'
  title?: TextKey
  /** A title that is not translated. */
  name?: string
  /**
   * The screen requires a signed-in user. Without one, its frame shows an invitation to sign in and does not create the
   * screen, which needs no check of its own.
   */
  signIn?: true
  /** Part of the sign-in flow: never the page to return to after a sign-in. */
  isAuthScreen?: true
  /** The tab to go back to if the screen was opened directly by a shared link; Home by default. */
  parent?: '/pages/travel/index'
  /** Query values that links may set. They are untrusted, because anybody can write a link. */
  linkQuery?: readonly string[]
  /** Query values that only the app and the server's menus may set; they are removed from links. */
  query?: readonly string[]
  /**
   * The query value that identifies the screen's content: if a page with the same value is already open, the app
   * returns to it and updates its query. `true` if the content is always the same.
   */
  singleInstance?: string | true
  /** Query values that are left out of URLs, because URLs are stored and logged. */
  secretQuery?: readonly string[]
}
