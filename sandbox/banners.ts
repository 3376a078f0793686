import { say, texts } from './texts'

/** A wide picture for carousels: a drawn thing (any icon of fluent-emoji-flat) with a title and a line, in the reader's language. */
export const banner = (language: string, thing: string, title: string, line: string) =>
  `/pictures/banner/${encodeURIComponent([thing, ...[title, line].map(text => say(texts(text), language))].join('~'))}.jpg`
