/** Sample texts in the sandbox's languages; other languages use English. */
export interface Texts {
  en: string
  ar: string
  zh: string
}

const SPOKEN = ['ar', 'zh'] as const

export const say = (texts: Texts, language: string) => texts[SPOKEN.find(code => language.startsWith(code)) ?? 'en']

/** "English | العربية | 中文" */
export function texts(line: string): Texts {
  const [en = '', ar = en, zh = en] = line.split('|').map(text => text.trim())
  return { en, ar, zh }
}
