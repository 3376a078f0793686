import type { TextKey } from '@/locale/english'

/** One screen as the page table lists it. Its file is `src` + path + `.vue`. */
export interface PageRecord {
  /** One of the five roots: shown by switching tabs, never put on top of another screen. */
  tab?: true
  /** The system title bar; a screen without one draws its own header. */
  bar?: 'green' | 'white'
  /** Colour of the status bar over a screen that draws its own header; white unless said otherwise. */
  text?: 'black'
  title?: TextKey
  /** A title that stays the same in every language. */
  name?: string
  /** The names of the values that the screen is opened with. */
  query?: readonly string[]
}
