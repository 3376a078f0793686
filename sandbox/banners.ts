import { translate, parseTranslations } from './texts'

/**
 * Returns the URL of a wide carousel picture: an icon of fluent-emoji-flat with a title and a line in the user's
 * language.
 */
export const getBannerUrl = (language: string, icon: string, title: string, line: string) =>
  `/pictures/banner/${encodeURIComponent([icon, ...[title, line].map(text => translate(parseTranslations(text), language))].join('~'))}.jpg`
