import type { TextKey } from '@/locale/english'

/** The configuration of one screen. Its file is `src` + path + `.vue`. */
export interface PageConfig {
  /** Whether the screen is one of the five tabs. Tabs are never opened above another screen. */
  tab?: true
  /**
   * Colour of the standard title bar. Screens without it have a header of their own, or only a floating back button.
   */
  titleBar?: 'green' | 'white'
  title?: TextKey
  /** A title that is the same in all languages. */
  untranslatedTitle?: string
  /**
   * Whether only signed-in users see the screen. Others are asked to sign in, and the screen's component is not
   * created. It therefore needs no check of its own.
   */
  signIn?: true
  /** Whether the screen is part of signing in. Users never return to it after they have signed in. */
  isAuthScreen?: true
  /** Where "back" leads if a shared link has opened the screen. Home if not set. */
  parent?: '/pages/travel/index'
  /**
   * Names of query values that links from outside may set. The screen must not trust them: anybody can write a link.
   */
  linkQuery?: readonly string[]
  /**
   * Names of query values that only the app itself and the server's menus may set. They are removed from links from
   * outside.
   */
  query?: readonly string[]
  /**
   * Prevents that the same content is open twice: the app returns to the open page instead. The value is the name of
   * the query value that identifies the content, or `true` if the screen always shows the same.
   */
  singleInstance?: string | true
  /**
   * Names of query values with private data. They do not appear in the page's URL, because URLs are stored and logged.
   */
  secretQuery?: readonly string[]
}
