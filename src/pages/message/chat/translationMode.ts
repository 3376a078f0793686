import { ref, watch } from 'vue'
import type { StoredValues } from '@/config/stored'
import type { ChatMessage } from '@/services/chat/messages'
import { storage } from '@/utils/storage/cache'

/** Whether messages are shown as written, translated, or both. */
export type TranslationMode = StoredValues['chat_language_mode']
export const TRANSLATION_MODES = ['original', 'translated', 'both'] as const satisfies TranslationMode[]

/** Returns the selected translation mode as a ref. It applies to all chats and is stored when it changes. */
export function useTranslationMode() {
  const storedMode = storage.getItem('chat_language_mode')
  const mode = ref(TRANSLATION_MODES.find(option => option === storedMode) ?? 'both')
  watch(mode, selected => storage.setItem('chat_language_mode', selected))
  return mode
}

type MessageTexts = Pick<ChatMessage, 'content' | 'translated' | 'self'>

/**
 * Returns the texts to show for a message: the original, its translation, or both with the user's own language first.
 */
export function getDisplayedTexts({ content, translated, self }: MessageTexts, mode: TranslationMode) {
  const translation = translated?.trim() ? translated : undefined
  if (mode === 'original' || !translation) return [content]
  if (mode === 'translated') return [translation]
  return self ? [content, translation] : [translation, content]
}

/** Returns the text to copy for a message: the displayed texts, but always with the original first. */
export const getTextToCopy = (message: MessageTexts, mode: TranslationMode) =>
  getDisplayedTexts({ ...message, self: true }, mode).join('\n')

/** Returns the language without its region, in capitals: "ZH" for "zh-CN" and "zh_TW". The default is "EN". */
export function getLanguageLabel(language: unknown) {
  const [code = ''] = String(language ?? '')
    .trim()
    .toLowerCase()
    .split(/[-_]/)
  return /^[a-z]+$/.test(code) ? code.toUpperCase() : 'EN'
}

/** Returns the language codes to show for a translation mode, such as "ZH", "EN" or "ZH/EN". */
export const getTranslationModeLabel = (mode: TranslationMode, contactLanguage: string, userLanguage: string) =>
  ({ original: contactLanguage, translated: userLanguage, both: `${contactLanguage}/${userLanguage}` })[mode]
