import { computed, shallowReactive } from 'vue'
import type { ConversationRow } from '@/api/message'
import { recordStore, startingWith } from '@/platform/recordStore'
import { useAppStore } from '@/store/app'
import { wait } from '@/utils/screen/wait'
import type { Id } from '@/utils/server/read'
import { deleteMessages, type Chat } from './chatMessages'
import type { ChatMessage } from './messages'

/** One conversation, as the Message tab lists it. */
export interface ChatSession {
  id: string
  /** What it is kept under: chats that were opened without an id share one, and the person tells them apart. */
  key: string
  /** The other person, with name and picture as last known. */
  userId?: Id
  nickname?: string
  avatar?: string
  source?: string
  lastMessage?: string
  lastMessageTime?: number
  unreadCount: number
  lastReadTime?: number
  createdAt: number
  updatedAt: number
  /** Who answers, where that is not whom the chat was opened with: the support has several agents. */
  answeredBy?: Id
  /** The last message was written here and the server has not taken it, or not yet. */
  unsent?: { hasFailed: boolean; /** When the one before it was written. */ after: number } | null
  /** The server lists it no more. */
  gone?: boolean
}

const NO_ID = '0'
/** How long the server's answers wait for a phone that does not say what it has kept. */
const PATIENCE = 1000
const MOST = 200
const IDLE = 30 * 86_400_000

const disk = recordStore<ChatSession>('conversations')
/** All that the phone keeps of the signed-in user's conversations, read when first asked for. */
const sessions = shallowReactive(new Map<string, ChatSession>())
let owner: string | undefined
let loading: Promise<void>

const keyOf = (id: string, userId?: Id) => (id === NO_ID ? `${NO_ID}/${userId}` : id)
const isSamePerson = (a: ChatSession, b: ChatSession) => String(a.userId) === String(b.userId)
const isSameChat = (open: ChatSession, other: ChatSession) => isSamePerson(open, other) || (open.answeredBy !== undefined && String(open.answeredBy) === String(other.userId))
const lastActivity = ({ lastMessageTime, updatedAt }: ChatSession) => lastMessageTime ?? updatedAt

/** The conversations that have a message; one without an id gives way to any other with the same person. */
export const sessionList = computed(() => {
  const all = [...sessions.values()].filter(({ gone, lastMessageTime }) => !gone && lastMessageTime !== undefined)
  return all.filter(session => session.id !== NO_ID || !all.some(other => other.id !== NO_ID && isSameChat(session, other)))
})

export function loadSessions() {
  const uid = String(useAppStore().uid ?? '')
  if (owner === uid) return loading
  owner = uid
  sessions.clear()
  const reading = disk.list({ within: startingWith(uid) }).then(kept => {
    if (owner !== uid) return
    // what was on its way when the app ended has failed
    for (const session of kept) if (!sessions.has(session.key)) sessions.set(session.key, { ...session, unsent: session.unsent && { ...session.unsent, hasFailed: true } })
    // not while the list is in use: who scrolls further than that sees it all
    remove(kept.sort((a, b) => lastActivity(b) - lastActivity(a)).filter((session, index) => index >= MOST || lastActivity(session) < Date.now() - IDLE))
  })
  return (loading = Promise.race([reading, wait(PATIENCE)]))
}

function remove(old: readonly ChatSession[]) {
  if (!old.length) return
  for (const { key } of old) sessions.delete(key)
  void disk.putAll([], old.map(({ key }) => [owner!, key]))
  for (const session of old) if (![...sessions.values()].some(other => isSamePerson(other, session))) void deleteMessages(owner!, String(session.userId))
}

function keep(changed: readonly ChatSession[]) {
  for (const session of changed) sessions.set(session.key, session)
  void disk.putAll(changed.map(session => [[owner!, session.key], session]))
}

/** Changes what is known of a chat's conversation. A name or picture that is given as empty takes away none. */
export async function updateSessionDetail({ uid, sessionId, userId }: Chat, change: Partial<ChatSession>) {
  await loadSessions()
  if (uid !== owner) return
  const key = keyOf(sessionId, userId)
  const given = Object.fromEntries(Object.entries(change).filter(([, value]) => value !== undefined && value !== ''))
  const now = Date.now()
  keep([{ id: sessionId, key, userId, unreadCount: 0, createdAt: now, ...sessions.get(key), ...given, gone: false, updatedAt: now }])
}

/** Changes every conversation with this person: what the two write to each other shows whichever way their chat was opened. */
async function changeAll({ uid, userId }: Chat, change: (session: ChatSession) => Partial<ChatSession> | undefined) {
  await loadSessions()
  if (uid !== owner) return
  const theirs = [...sessions.values()].filter(session => String(session.userId) === userId)
  keep(theirs.map(session => ({ ...session, ...change(session), updatedAt: Date.now() })))
}

export const markSessionAsRead = (chat: Chat) => changeAll(chat, () => ({ unreadCount: 0, lastReadTime: Date.now() }))

const unsent = ({ lastMessageTime = 0, unsent }: ChatSession, { status }: ChatMessage) =>
  status === 'SENDING' || status === 'FAILED' ? { hasFailed: status === 'FAILED', after: unsent?.after ?? lastMessageTime } : null

/** Shows the newest of a chat's messages in the list, all of which have been read. */
export const updateLastMessage = (chat: Chat, last: ChatMessage, answeredBy?: Id) =>
  changeAll(chat, session => ({
    lastMessage: last.self ? last.content : last.translated || last.content,
    lastMessageTime: last.time,
    unreadCount: 0,
    unsent: unsent(session, last),
    answeredBy,
    gone: false,
  }))

/** Tells what became of a message that was on its way, should its chat be closed by now. */
export function settleLastMessage(chat: Chat, message: ChatMessage) {
  if (chat.uid === owner) void changeAll(chat, session => (session.unsent && session.lastMessageTime === message.time ? { unsent: unsent(session, message) } : undefined))
}

/**
 * Takes over one page of the server's conversations.
 * @param asked when the server was asked: what was read since is read.
 * @param holds all conversations, or the newest of all: whatever belongs there and is missing is gone.
 */
export async function updateSessionsFromApi(rows: readonly ConversationRow[], { asked, holds }: { asked: number; holds?: 'all' | 'newest' }) {
  await loadSessions()
  const merged = new Map<string, ChatSession>()
  const now = Date.now()
  for (const { id, userId, nickname, avatar, source, content, time, createTime, unread = 0 } of rows) {
    const key = keyOf(String(id), userId)
    const known = sessions.get(key)
    // the chat may have been opened from a page that knows more of the person
    const opened = sessions.get(keyOf(NO_ID, userId))
    const first = merged.get(key) ?? {
      createdAt: now,
      ...known,
      id: String(id),
      key,
      userId: userId ?? known?.userId,
      nickname: nickname || known?.nickname || opened?.nickname,
      avatar: avatar || known?.avatar || opened?.avatar,
      source: source || known?.source,
      lastMessageTime: known?.unsent ? known.lastMessageTime : undefined,
      unreadCount: 0,
      updatedAt: now,
      gone: false,
    }
    const sent = time ?? createTime ?? known?.lastMessageTime ?? now
    const isNewest = first.unsent ? sent > first.unsent.after : first.lastMessageTime === undefined || sent > first.lastMessageTime
    merged.set(key, {
      ...first,
      ...(isNewest && { lastMessage: content, lastMessageTime: sent, unsent: null }),
      unreadCount: (known?.lastReadTime ?? 0) > asked ? 0 : first.unreadCount + unread,
    })
  }
  const since = { all: -Infinity, newest: Math.min(...[...merged.values()].map(lastActivity)), some: Infinity }[holds ?? 'some']
  const gone = [...sessions.values()].filter(session => !merged.has(session.key) && session.id !== NO_ID && !session.unsent && lastActivity(session) > since)
  keep([...merged.values(), ...gone.map(session => ({ ...session, gone: true }))])
}
