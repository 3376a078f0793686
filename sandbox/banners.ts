import { say, texts } from './texts'

/** Returns the URL of a wide carousel picture: an icon of fluent-emoji-flat with a title and a line in the user's language. */
export const banner = (language: string, thing: string, title: string, line: string) =>
  `/pictures/banner/${encodeURIComponent([thing, ...[title, line].map(text => say(texts(text), language))].join('~'))}.jpg`
