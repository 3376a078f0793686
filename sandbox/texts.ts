/** A text of the sample data. Users of other languages see the English text. */
export interface TranslatedText {
  en: string
  ar: string
  zh: string
}

const TRANSLATED = ['ar', 'zh'] as const

export const translate = (texts: TranslatedText, language: string) =>
  texts[TRANSLATED.find(code => language.startsWith(code)) ?? 'en']

/** Parses a text in three languages: "English | العربية | 中文". Missing translations are the English text. */
export function parseTranslations(line: string): TranslatedText {
  const [en = '', ar = en, zh = en] = line.split('|').map(text => text.trim())
  return { en, ar, zh }
}
