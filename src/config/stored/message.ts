/** What messaging keeps of its user. */
export interface MessagesOfUser {
  /** Under which ids the support has answered this user. */
  supportAgents: string[]
}

/** What messaging keeps, whoever uses the phone. */
export interface MessagesOfPhone {
  /** Which words a chat shows of each message: as written, translated, or both. */
  chat_language_mode: 'original' | 'translated' | 'both'
}
