import { sendMessage } from '@/api/message'
import { t } from '@/locale/translator'
import { isCurrentUser, useAppStore } from '@/store/app'
import { showToast } from '@/utils/screen/dialogs'
import { getTopPage } from '@/utils/screen/pageStack'
import { waitUntil } from '@/utils/screen/wait'
import { getServerTime } from '@/utils/server/clock'
import { mayHaveArrived, SignInRequiredError, isAborted } from '@/utils/server/errors'
import { findPreviousResult, sendOnce } from '@/utils/server/sendOnce'
import { isolateBidi } from '@/utils/text/words'
import { fetchMessages } from './fetchMessages'
import { addMessage, addMessages, MESSAGES_PER_PAGE, type Chat } from './chatMessages'
import { updateLastMessage } from './chatSessions'
import { getEarliestServerTime, compareMessages, hasServerId, type ChatMessage, type Written } from './messages'
import { findOutgoing, storeOutgoing, getUnsentOfUser, getOutgoingOfChat } from './outbox'
import { getContactId } from './support'

/** Timeout of one request for messages. */
const FETCH_TIMEOUT_MS = 10_000

type Outcome = Partial<Written>

const getChat = ({ uid, to }: Written) => ({ uid, userId: to })

/** Searches the conversation on the server for a message. Throws if it cannot be loaded. */
async function findDelivered(message: Written): Promise<Outcome | undefined> {
  // an open chat may already have loaded it
  const seen = findOutgoing(message.key)
  if (seen && hasServerId(seen)) return seen
  const rows: ChatMessage[] = []
  for (;;) {
    const { rows: more, isStart } = await fetchMessages(
      getChat(message),
      { lastMessageId: rows[0]?.id, pageSize: MESSAGES_PER_PAGE },
      { signal: AbortSignal.timeout(FETCH_TIMEOUT_MS), quiet: true },
    )
    const older = more.filter(({ id }) => !rows.some(row => row.id === id)).sort(compareMessages)
    rows.unshift(...older)
    if (!isStart && older.length && older[0]!.time >= getEarliestServerTime(message)) continue
    const others = getOutgoingOfChat(getChat(message)).filter(({ key }) => key !== message.key)
    const copy = (await addMessages(getChat(message), { rows, isStart }, [message, ...others])).find(({ key }) => key === message.key)
    return copy && { id: copy.id, status: copy.status }
  }
}

async function send(message: Written): Promise<Outcome> {
  const { uid, to, content, source } = message
  // another user may have signed in while the message was queued
  if (!isCurrentUser(uid)) return { status: 'FAILED' }
  if (message.mayHaveArrived) {
    try {
      const found = await findPreviousResult(() => findDelivered(message))
      if (found) return found
    } catch {
      return { status: 'FAILED' }
    }
  }
  const writtenAt = getServerTime()
  try {
    return await sendOnce(
      async () => ({ status: 'SENT', ...(await sendMessage({ receiverId: to, content, source: source || 'TRAVEL_PRODUCT', type: 'text' })).data }),
      () => findDelivered({ ...message, writtenAt }),
    )
  } catch (error) {
    if (!(error instanceof SignInRequiredError)) return { status: 'FAILED', writtenAt, mayHaveArrived: mayHaveArrived(error) || isAborted(error) }
    const user = useAppStore()
    await waitUntil(() => user.isLogin && user.uid !== undefined)
    return send(message)
  }
}

/** Stores the outcome of sending a message. */
function end(message: Written, outcome: Outcome) {
  const now = findOutgoing(message.key)
  // the user has deleted their data meanwhile
  if (!now) return { ...message, ...outcome }
  const ended = hasServerId(now) ? now : { ...now, ...outcome }
  storeOutgoing(ended)
  // store no messages of a user who has signed out
  if (hasServerId(ended) && isCurrentUser(ended.uid)) void addMessage(getChat(ended), ended)
  if (ended.status !== 'FAILED') void updateLastMessage(getChat(ended), ended)
  return ended
}

/** Checks whether messages whose response was lost have arrived. Does not send them again. */
export async function resolveUnconfirmedMessages(uid: string) {
  for (const message of getUnsentOfUser(uid)) {
    const found = message.status === 'FAILED' && message.mayHaveArrived && (await findPreviousResult(() => findDelivered(message)).catch(() => undefined))
    if (found) end(message, found)
  }
}

/** Shows a toast for an unsent message if its chat, which marks it, is not open. */
function showUnsentToast({ uid, to, name, mayHaveArrived }: Written) {
  const page = getTopPage()
  const isInChat = page?.path === '/pages/message/chat' && getContactId(page.query.userId) === getContactId(to)
  if (isInChat || !isCurrentUser(uid)) return
  showToast({ text: name ? t(mayHaveArrived ? 'chat.unsureElsewhere' : 'chat.unsentElsewhere', { name: isolateBidi(name) }) : t('chat.sendErrorLog'), duration: 4000 })
}

/** The last pending message to each person. The next one waits for it, so that messages arrive in order. */
const queues = new Map<string, Promise<unknown>>()

/**
 * Sends or resends a message and stores each change of its status, even if its chat is closed.
 * Never rejects: after an error, the returned message has the status "FAILED".
 */
export function deliverMessage(message: Written): Promise<Written> {
  const sending: Written = { ...message, id: message.key, status: 'SENDING' }
  storeOutgoing(sending)
  const before = queues.get(message.to)
  const done = (before ? before.then(() => send(sending)) : send(sending))
    .then(outcome => {
      const ended = end(message, outcome)
      if (ended.status === 'FAILED') showUnsentToast(ended)
      return ended
    })
    .finally(() => queues.get(message.to) === done && queues.delete(message.to))
  queues.set(message.to, done)
  return done
}

/**
 * Creates a message from a text, stores it and sends it.
 * @param position its place among the messages that are shown.
 */
export function sendText({ uid, userId, name, source }: Chat, text: string, position: Partial<Pick<Written, 'time' | 'after'>> = {}) {
  const { nickname, avatar } = useAppStore().userInfo
  const writtenAt = getServerTime()
  const key = `${writtenAt}_${Math.random().toString(36).slice(2, 11)}`
  return deliverMessage({
    id: key,
    key,
    uid,
    to: userId,
    name,
    source,
    self: true,
    senderId: uid,
    nickname,
    avatar,
    content: text.trim(),
    time: writtenAt,
    writtenAt,
    status: 'SENDING',
    ...position,
  })
}
