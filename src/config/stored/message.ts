/** What messaging keeps in the phone's storage; conversations and messages have stores of their own. */
export interface StoredByMessages {
  /** Which words a chat shows of each message: as written, translated, or both. */
  chat_language_mode: 'original' | 'translated' | 'both'
  /** Under which ids the support has answered this user. */
  supportAgents: string[]
}
