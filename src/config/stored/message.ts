/** Messaging data of one user. */
export interface MessagesOfUser {
  /** Ids of the support agents who have replied to this user. */
  supportAgents: string[]
}

/** Messaging data of the device, independent of the user. */
export interface MessagesOfPhone {
  /** Whether chats show messages as written, translated, or both. */
  chat_language_mode: 'original' | 'translated' | 'both'
}
