import { computed, shallowReactive } from 'vue'
import { markMessagesRead, type ConversationRow } from '@/api/message'
import { openRecordStore, createPrefixRange } from '@/platform/recordStore'
import { useAppStore } from '@/store/app'
import { wait } from '@/utils/screen/wait'
import { getServerTime } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'
import { onInputDeleted } from '@/utils/storage/userInput'
import { deleteMessages, type Chat, type ChatParticipants } from './chatMessages'
import type { ChatMessage } from './messages'
import { loadOutbox, STORAGE_TIMEOUT_MS, getUnsentMessagesOfUser } from './outbox'
import { getContactId } from './support'

/** A conversation in the list of the Message tab. */
export interface ChatSession {
  id: string
  /**
   * The storage key. Conversations without an id on the server all have the id "0", so their key contains the person's.
   */
  key: string
  /** The other person. */
  userId?: Id
  nickname?: string
  avatar?: string
  source?: string
  lastMessage?: string
  lastMessageTime?: number
  unreadCount: number
  /** Time of the newest message that the user has seen. */
  readUpTo?: number
  createdAt: number
  updatedAt: number
  /** Whether the last message could not be sent. */
  hasFailed?: boolean
  /** Whether the server no longer lists the conversation. */
  gone?: boolean
}

const NO_ID = '0'
const MAX_STORED_SESSIONS = 200
const MAX_IDLE_MS = 30 * 86_400_000

const sessionStore = openRecordStore<ChatSession>('conversations')
/** The signed-in user's conversations by their `key`, as stored on this phone. `loadSessions` loads them. */
const sessions = shallowReactive(new Map<string, ChatSession>())
let ownerId: string | undefined
let loadingSessions: Promise<unknown>
onInputDeleted(user => user === ownerId && sessions.clear())

const buildKey = (id: string, userId?: Id) => (id === NO_ID ? `${NO_ID}/${userId}` : id)
const getLastActivity = ({ lastMessageTime, updatedAt }: ChatSession) => lastMessageTime ?? updatedAt
const createSession = (id: string, userId?: Id): ChatSession => ({
  id,
  key: buildKey(id, userId),
  userId,
  unreadCount: 0,
  createdAt: getServerTime(),
  updatedAt: getServerTime(),
})

/**
 * The conversations to list: those with an unsent message, and those with other messages unless they are `gone`. A
 * conversation without an id on the server is left out if the list has one with an id with the same person.
 */
export const sessionList = computed(() => {
  const unsentByContact = new Map(
    getUnsentMessagesOfUser(ownerId ?? '').map(message => [getContactId(message.to), message]),
  )
  const sessionsWithMessages = [...sessions.values()].flatMap(session => {
    const lastUnsent = unsentByContact.get(getContactId(session.userId))
    if (lastUnsent && (session.gone || lastUnsent.time > (session.lastMessageTime ?? 0)))
      return {
        ...session,
        lastMessage: lastUnsent.content,
        lastMessageTime: lastUnsent.time,
        hasFailed: lastUnsent.status === 'FAILED',
      }
    return session.gone || session.lastMessageTime === undefined ? [] : session
  })
  const contactsWithId = new Set(
    sessionsWithMessages.filter(({ id }) => id !== NO_ID).map(({ userId }) => getContactId(userId)),
  )
  return sessionsWithMessages.filter(({ id, userId }) => id !== NO_ID || !contactsWithId.has(getContactId(userId)))
})

/** Loads the signed-in user's conversations from the phone's storage. */
export function loadSessions() {
  const uid = String(useAppStore().uid ?? '')
  if (ownerId === uid) return loadingSessions
  ownerId = uid
  sessions.clear()
  const readingStorage = Promise.all([sessionStore.list({ keyRange: createPrefixRange(uid) }), loadOutbox(uid)]).then(
    ([stored]) => {
      if (ownerId !== uid) return
      for (const session of stored) if (!sessions.has(session.key)) sessions.set(session.key, session)
      // when another user signs in, conversations are deleted, but unsent messages are not: create a conversation for
      // them
      for (const { to, name } of getUnsentMessagesOfUser(uid))
        if (!stored.some(({ userId }) => getContactId(userId) === getContactId(to)))
          storeSessions([{ ...createSession(NO_ID, to), nickname: name }])
      // old conversations are removed only after loading them, so that none disappears while the user scrolls the list;
      // the server may have returned a new message of one meanwhile
      removeSessions(
        stored
          .sort((a, b) => getLastActivity(b) - getLastActivity(a))
          .filter(
            (session, index) =>
              sessions.get(session.key) === session &&
              (index >= MAX_STORED_SESSIONS || getLastActivity(session) < getServerTime() - MAX_IDLE_MS),
          ),
      )
    },
  )
  return (loadingSessions = Promise.race([readingStorage, wait(STORAGE_TIMEOUT_MS)]))
}

const getSessionsOfContact = (person: string) =>
  [...sessions.values()].filter(({ userId }) => getContactId(userId) === person)

function removeSessions(outdated: readonly ChatSession[]) {
  if (!outdated.length) return
  for (const { key } of outdated) sessions.delete(key)
  void sessionStore.putAll(
    [],
    outdated.map(({ key }) => [ownerId!, key]),
  )
  for (const { userId } of outdated)
    if (!getSessionsOfContact(getContactId(userId)).length)
      void deleteMessages({ uid: ownerId!, userId: String(userId) })
}

function storeSessions(changed: readonly ChatSession[]) {
  for (const session of changed) sessions.set(session.key, session)
  void sessionStore.putAll(changed.map(session => [[ownerId!, session.key], session]))
}

/** Changes the conversation of a chat, or creates it. Ignores undefined and empty values. */
export async function updateSessionDetail({ uid, sessionId, userId }: Chat, change: Partial<ChatSession>) {
  await loadSessions()
  if (uid !== ownerId) return
  const definedChanges = Object.fromEntries(
    Object.entries(change).filter(([, value]) => value !== undefined && value !== ''),
  )
  storeSessions([
    {
      ...createSession(sessionId, userId),
      ...sessions.get(buildKey(sessionId, userId)),
      ...definedChanges,
      gone: false,
      updatedAt: getServerTime(),
    },
  ])
}

/** Changes all conversations with this person: there can be one with an id and one without. */
async function updateSessionsOfContact(
  { uid, userId }: ChatParticipants,
  change: (session: ChatSession) => Partial<ChatSession>,
) {
  await loadSessions()
  if (uid !== ownerId) return
  storeSessions(
    getSessionsOfContact(getContactId(userId)).map(session => ({
      ...session,
      ...change(session),
      updatedAt: getServerTime(),
    })),
  )
}

/** Sets the number of unread messages in a conversation to 0, on this phone only. */
export const markSessionAsRead = (chat: ChatParticipants) => updateSessionsOfContact(chat, () => ({ unreadCount: 0 }))

/**
 * Returns the conversation's id on the server, which may have become known after the chat was opened; otherwise "0".
 */
export async function findSessionId({ sessionId, userId }: Chat) {
  await loadSessions()
  return getSessionsOfContact(getContactId(userId)).find(({ id }) => id !== NO_ID)?.id ?? sessionId
}

/** Updates the last message that the list shows for a conversation. */
export const updateLastMessage = (chat: ChatParticipants, message: ChatMessage) =>
  updateSessionsOfContact(chat, () => ({
    lastMessage: message.self ? message.content : message.translated || message.content,
    lastMessageTime: message.time,
    gone: false,
  }))

/** Marks all messages of a conversation up to this time as read, on this phone only. */
export const markReadUpTo = (chat: ChatParticipants, time: number) =>
  updateSessionsOfContact(chat, ({ readUpTo = 0 }) => ({ unreadCount: 0, readUpTo: Math.max(readUpTo, time) }))

/**
 * Updates the stored conversations with those that the server has returned.
 * @param coverage whether `rows` are all conversations, or the newest ones without a gap; undefined if neither. Stored
 * conversations that should be among them but are not are marked as gone.
 */
export async function updateSessionsFromApi(rows: readonly ConversationRow[], coverage?: 'all' | 'newest') {
  await loadSessions()
  const merged = new Map<string, ChatSession>()
  const now = getServerTime()
  for (const { id, userId, nickname, avatar, source, content, time, createTime, unread = 0 } of rows) {
    const key = buildKey(String(id), userId)
    const storedSession = sessions.get(key)
    // if the user has opened a chat with this person from another page, that page has provided name and picture
    const sessionWithoutId = getSessionsOfContact(getContactId(userId)).find(({ id }) => id === NO_ID)
    const mergedSession = merged.get(key) ?? {
      ...createSession(String(id)),
      ...storedSession,
      userId: userId ?? storedSession?.userId,
      nickname: nickname || storedSession?.nickname || sessionWithoutId?.nickname,
      avatar: avatar || storedSession?.avatar || sessionWithoutId?.avatar,
      source: source || storedSession?.source,
      readUpTo: Math.max(storedSession?.readUpTo ?? 0, sessionWithoutId?.readUpTo ?? 0),
      lastMessageTime: undefined,
      unreadCount: 0,
      updatedAt: now,
      gone: false,
    }
    // an unread message without a valid time counts as new
    const messageTime = time ?? createTime ?? (unread ? now : (storedSession?.lastMessageTime ?? now))
    const isNewest = mergedSession.lastMessageTime === undefined || messageTime > mergedSession.lastMessageTime
    merged.set(key, {
      ...mergedSession,
      ...(isNewest && { lastMessage: content, lastMessageTime: messageTime }),
      unreadCount: mergedSession.unreadCount + unread,
    })
  }
  for (const [key, session] of merged) {
    if (!session.unreadCount || session.lastMessageTime! > (session.readUpTo ?? 0)) continue
    // read on this phone, but not yet marked as read on the server
    merged.set(key, { ...session, unreadCount: 0 })
    void markMessagesRead({ all: true, sessionId: session.id }).catch(error =>
      console.warn('[Chat] Not marked as read:', error),
    )
  }
  const coveredSince = {
    all: -Infinity,
    newest: Math.min(...[...merged.values()].map(getLastActivity)),
    some: Infinity,
  }[coverage ?? 'some']
  const gone = [...sessions.values()].filter(
    session => !merged.has(session.key) && session.id !== NO_ID && getLastActivity(session) > coveredSince,
  )
  storeSessions([...merged.values(), ...gone.map(session => ({ ...session, gone: true }))])
}
