import type { TextKey } from '@/locale/english'

/** One screen as the page table lists it. Its file is `src` + path + `.vue`. */
export interface PageRecord {
  /** One of the five roots: shown by switching tabs, never put on top of another screen. */
  tab?: true
  /** The system title bar; a screen without one draws its own header. */
  titleBar?: 'green' | 'white'
  /** Colour of the status bar over a screen that draws its own header; white unless said otherwise. */
  text?: 'black'
  title?: TextKey
  /** A title that stays the same in every language. */
  name?: string
  /**
   * The screen needs a signed-in user: without one its frame invites to sign in, and the screen itself is not set up.
   * It checks nothing.
   */
  signIn?: true
  /** One of the screens that somebody may pass on the way in; none of them is where they were. */
  isAuthScreen?: true
  /** The tab that "back" leads to from a screen that was opened alone, by a shared link; Home unless said otherwise. */
  parent?: '/pages/travel/index'
  /** Values that anybody may open the screen with: links set them, and whoever writes a link decides them. */
  linkQuery?: readonly string[]
  /** Values that only the app itself and its server's menus open the screen with; a link's are dropped. */
  query?: readonly string[]
  /**
   * The value that names what the screen is about: opened for the same again, the page that is open comes back to view with the new values.
   * True for a screen that is always about the same.
   */
  singleInstance?: string | true
  /** Values that stand in no address: addresses are remembered and written down. */
  secretQuery?: readonly string[]
}
