import { computed, shallowReactive } from 'vue'
import { markMessagesRead, type ConversationRow } from '@/api/message'
import { openRecordStore, createPrefixRange } from '@/platform/recordStore'
import { useAppStore } from '@/store/app'
import { wait } from '@/utils/screen/wait'
import { getServerTime } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'
import { deleteMessages, type Chat, type ChatKey } from './chatMessages'
import type { ChatMessage } from './messages'
import { loadOutbox, STORAGE_TIMEOUT_MS, getUnsentOfUser } from './outbox'
import { getContactId } from './support'

/** A conversation in the Message tab. */
export interface ChatSession {
  id: string
  /** The storage key. Chats opened without an id all have the id "0", so their key includes the person. */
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
/** The signed-in user's stored conversations. Filled by `loadSessions`. */
const sessions = shallowReactive(new Map<string, ChatSession>())
let owner: string | undefined
let loading: Promise<unknown>

const buildKey = (id: string, userId?: Id) => (id === NO_ID ? `${NO_ID}/${userId}` : id)
const getLastActivity = ({ lastMessageTime, updatedAt }: ChatSession) => lastMessageTime ?? updatedAt
const createSession = (id: string, userId?: Id): ChatSession => ({ id, key: buildKey(id, userId), userId, unreadCount: 0, createdAt: getServerTime(), updatedAt: getServerTime() })

/** Conversations with at least one message, sent or unsent. One without an id is omitted if there is another with the same person. */
export const sessionList = computed(() => {
  const unsent = new Map(getUnsentOfUser(owner ?? '').map(message => [getContactId(message.to), message]))
  const all = [...sessions.values()].flatMap(session => {
    const last = unsent.get(getContactId(session.userId))
    if (last && (session.gone || last.time > (session.lastMessageTime ?? 0)))
      return { ...session, lastMessage: last.content, lastMessageTime: last.time, hasFailed: last.status === 'FAILED' }
    return session.gone || session.lastMessageTime === undefined ? [] : session
  })
  const listed = new Set(all.filter(({ id }) => id !== NO_ID).map(({ userId }) => getContactId(userId)))
  return all.filter(({ id, userId }) => id !== NO_ID || !listed.has(getContactId(userId)))
})

export function loadSessions() {
  const uid = String(useAppStore().uid ?? '')
  if (owner === uid) return loading
  owner = uid
  sessions.clear()
  const reading = Promise.all([sessionStore.list({ keyRange: createPrefixRange(uid) }), loadOutbox(uid)]).then(([stored]) => {
    if (owner !== uid) return
    for (const session of stored) if (!sessions.has(session.key)) sessions.set(session.key, session)
    // unsent messages survive a sign-in by another user, conversations do not: restore them
    for (const { to, name } of getUnsentOfUser(uid))
      if (!stored.some(({ userId }) => getContactId(userId) === getContactId(to))) storeSessions([{ ...createSession(NO_ID, to), nickname: name }])
    // old conversations are removed only here, not while the user scrolls the list
    remove(
      stored
        .sort((a, b) => getLastActivity(b) - getLastActivity(a))
        .filter((session, index) => index >= MAX_STORED_SESSIONS || getLastActivity(session) < getServerTime() - MAX_IDLE_MS),
    )
  })
  return (loading = Promise.race([reading, wait(STORAGE_TIMEOUT_MS)]))
}

const getSessionsOfContact = (person: string) => [...sessions.values()].filter(({ userId }) => getContactId(userId) === person)

function remove(old: readonly ChatSession[]) {
  if (!old.length) return
  for (const { key } of old) sessions.delete(key)
  void sessionStore.putAll(
    [],
    old.map(({ key }) => [owner!, key]),
  )
  for (const { userId } of old) if (!getSessionsOfContact(getContactId(userId)).length) void deleteMessages({ uid: owner!, userId: String(userId) })
}

function storeSessions(changed: readonly ChatSession[]) {
  for (const session of changed) sessions.set(session.key, session)
  void sessionStore.putAll(changed.map(session => [[owner!, session.key], session]))
}

/** Creates or updates the conversation of a chat. Empty values are ignored. */
export async function updateSessionDetail({ uid, sessionId, userId }: Chat, change: Partial<ChatSession>) {
  await loadSessions()
  if (uid !== owner) return
  const given = Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined && value !== ''))
  storeSessions([{ ...createSession(sessionId, userId), ...sessions.get(buildKey(sessionId, userId)), ...given, gone: false, updatedAt: getServerTime() }])
}

/** Changes all conversations with this person: there can be one with an id and one without. */
async function updateSessionsOfContact({ uid, userId }: ChatKey, change: (session: ChatSession) => Partial<ChatSession>) {
  await loadSessions()
  if (uid !== owner) return
  storeSessions(getSessionsOfContact(getContactId(userId)).map(session => ({ ...session, ...change(session), updatedAt: getServerTime() })))
}

export const markSessionAsRead = (chat: ChatKey) => updateSessionsOfContact(chat, () => ({ unreadCount: 0 }))

/** Returns the conversation's id on the server, if known, for a chat that may have been opened without one. */
export async function findSessionId({ sessionId, userId }: Chat) {
  await loadSessions()
  return getSessionsOfContact(getContactId(userId)).find(({ id }) => id !== NO_ID)?.id ?? sessionId
}

/** Updates the last message shown in the list. */
export const updateLastMessage = (chat: ChatKey, last: ChatMessage) =>
  updateSessionsOfContact(chat, () => ({ lastMessage: last.self ? last.content : last.translated || last.content, lastMessageTime: last.time, gone: false }))

/** Marks all messages up to this time as read. */
export const markReadUpTo = (chat: ChatKey, time: number) => updateSessionsOfContact(chat, ({ readUpTo = 0 }) => ({ unreadCount: 0, readUpTo: Math.max(readUpTo, time) }))

/**
 * Merges a page of the server's conversations into the stored ones.
 * @param coverage whether `rows` are all conversations or the newest ones. Stored ones missing from that range are marked as gone.
 */
export async function updateSessionsFromApi(rows: readonly ConversationRow[], coverage?: 'all' | 'newest') {
  await loadSessions()
  const merged = new Map<string, ChatSession>()
  const now = getServerTime()
  for (const { id, userId, nickname, avatar, source, content, time, createTime, unread = 0 } of rows) {
    const key = buildKey(String(id), userId)
    const known = sessions.get(key)
    // the page that opened the chat without an id may have provided name and picture
    const opened = getSessionsOfContact(getContactId(userId)).find(({ id }) => id === NO_ID)
    const first = merged.get(key) ?? {
      ...createSession(String(id)),
      ...known,
      userId: userId ?? known?.userId,
      nickname: nickname || known?.nickname || opened?.nickname,
      avatar: avatar || known?.avatar || opened?.avatar,
      source: source || known?.source,
      readUpTo: Math.max(known?.readUpTo ?? 0, opened?.readUpTo ?? 0),
      lastMessageTime: undefined,
      unreadCount: 0,
      updatedAt: now,
      gone: false,
    }
    const sent = time ?? createTime ?? known?.lastMessageTime ?? now
    const isNewest = first.lastMessageTime === undefined || sent > first.lastMessageTime
    merged.set(key, { ...first, ...(isNewest && { lastMessage: content, lastMessageTime: sent }), unreadCount: first.unreadCount + unread })
  }
  for (const [key, session] of merged) {
    if (!session.unreadCount || session.lastMessageTime! > (session.readUpTo ?? 0)) continue
    // read on this phone, but not yet marked as read on the server
    merged.set(key, { ...session, unreadCount: 0 })
    void markMessagesRead({ all: true, sessionId: session.id }).catch(error => console.warn('[Chat] Not marked as read:', error))
  }
  const since = { all: -Infinity, newest: Math.min(...[...merged.values()].map(getLastActivity)), some: Infinity }[coverage ?? 'some']
  const gone = [...sessions.values()].filter(session => !merged.has(session.key) && session.id !== NO_ID && getLastActivity(session) > since)
  storeSessions([...merged.values(), ...gone.map(session => ({ ...session, gone: true }))])
}
