import { ref, watch } from 'vue'
import type { StoredValues } from '@/config/stored'
import type { ChatMessage } from '@/services/chat/messages'
import { storage } from '@/utils/storage/cache'

export type DisplayMode = StoredValues['chat_language_mode']
export const MODES = ['original', 'translated', 'both'] as const satisfies DisplayMode[]

/** The display mode, shared by all chats. */
export function useDisplayMode() {
  const stored = storage.getItem('chat_language_mode')
  const mode = ref(MODES.find(option => option === stored) ?? 'both')
  watch(mode, chosen => storage.setItem('chat_language_mode', chosen))
  return mode
}

type Words = Pick<ChatMessage, 'content' | 'translated' | 'self'>

/** Returns the texts to show for a message, the user's own language first. */
export function shownWords({ content, translated, self }: Words, mode: DisplayMode) {
  const translation = translated?.trim() ? translated : undefined
  if (mode === 'original' || !translation) return [content]
  if (mode === 'translated') return [translation]
  return self ? [content, translation] : [translation, content]
}

export const copiedWords = (message: Words, mode: DisplayMode) => shownWords({ ...message, self: true }, mode).join('\n')

/** Returns the language without its region: "ZH" for "zh-CN" and "zh_TW". */
export function languageCode(language: unknown) {
  const [code = ''] = String(language ?? '')
    .trim()
    .toLowerCase()
    .split(/[-_]/)
  return /^[a-z]+$/.test(code) ? code.toUpperCase() : 'EN'
}

export const modeLabel = (mode: DisplayMode, theirs: string, own: string) => ({ original: theirs, translated: own, both: `${theirs}/${own}` })[mode]
