/** Stored data of one user for chats, except the messages, which are in the record store `messages`. */
export interface ChatDataOfUser {
  /** Ids of the support agents who have replied to this user. */
  supportAgents: string[]
}

/** Stored data for chats that stays when another user signs in. */
export interface ChatDataOfPhone {
  /** Whether chats show messages as they were written, translated, or both. */
  chat_language_mode: 'original' | 'translated' | 'both'
}
