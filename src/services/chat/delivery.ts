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

/** How long one question for a message may take. */
const FETCH_TIMEOUT_MS = 10_000

type Outcome = Partial<Written>

const chatOf = ({ uid, to }: Written) => ({ uid, userId: to })

/** Looks for a message in its conversation; fails where nobody can tell. */
async function find(message: Written): Promise<Outcome | undefined> {
  // its chat may be open, and have seen it
  const seen = findOutgoing(message.key)
  if (seen && hasServerId(seen)) return seen
  const rows: ChatMessage[] = []
  for (;;) {
    const { rows: more, isStart } = await fetchMessages(
      chatOf(message),
      { lastMessageId: rows[0]?.id, pageSize: MESSAGES_PER_PAGE },
      { signal: AbortSignal.timeout(FETCH_TIMEOUT_MS), quiet: true },
    )
    const older = more.filter(({ id }) => !rows.some(row => row.id === id)).sort(compareMessages)
    rows.unshift(...older)
    if (!isStart && older.length && older[0]!.time >= getEarliestServerTime(message)) continue
    const others = getOutgoingOfChat(chatOf(message)).filter(({ key }) => key !== message.key)
    const copy = (await addMessages(chatOf(message), { rows, isStart }, [message, ...others])).find(({ key }) => key === message.key)
    return copy && { id: copy.id, status: copy.status }
  }
}

async function send(message: Written): Promise<Outcome> {
  const { uid, to, content, source } = message
  // what waited is not sent in the name of somebody who has signed in meanwhile
  if (!isCurrentUser(uid)) return { status: 'FAILED' }
  if (message.mayHaveArrived) {
    try {
      const found = await findPreviousResult(() => find(message))
      if (found) return found
    } catch {
      return { status: 'FAILED' }
    }
  }
  const writtenAt = getServerTime()
  try {
    return await sendOnce(
      async () => ({ status: 'SENT', ...(await sendMessage({ receiverId: to, content, source: source || 'TRAVEL_PRODUCT', type: 'text' })).data }),
      () => find({ ...message, writtenAt }),
    )
  } catch (failure) {
    if (!(failure instanceof SignInRequiredError)) return { status: 'FAILED', writtenAt, mayHaveArrived: mayHaveArrived(failure) || isAborted(failure) }
    const user = useAppStore()
    await waitUntil(() => user.isLogin && user.uid !== undefined)
    return send(message)
  }
}

/** Keeps what became of a message. */
function end(message: Written, outcome: Outcome) {
  const now = findOutgoing(message.key)
  // the user has deleted their data meanwhile
  if (!now) return { ...message, ...outcome }
  const ended = hasServerId(now) ? now : { ...now, ...outcome }
  storeOutgoing(ended)
  // whoever has left this phone leaves nothing on it
  if (hasServerId(ended) && isCurrentUser(ended.uid)) void addMessage(chatOf(ended), ended)
  if (ended.status !== 'FAILED') void updateLastMessage(chatOf(ended), ended)
  return ended
}

/** Asks for the messages that went out and got no answer. It sends none again. */
export async function resolveUnconfirmedMessages(uid: string) {
  for (const message of getUnsentOfUser(uid)) {
    const found = message.status === 'FAILED' && message.mayHaveArrived && (await findPreviousResult(() => find(message)).catch(() => undefined))
    if (found) end(message, found)
  }
}

/** Whoever has left the chat would not see the mark. */
function tellElsewhere({ uid, to, name, mayHaveArrived }: Written) {
  const page = getTopPage()
  const isInChat = page?.path === '/pages/message/chat' && getContactId(page.query.userId) === getContactId(to)
  if (isInChat || !isCurrentUser(uid)) return
  showToast({ text: name ? t(mayHaveArrived ? 'chat.unsureElsewhere' : 'chat.unsentElsewhere', { name: isolateBidi(name) }) : t('chat.sendErrorLog'), duration: 4000 })
}

/** The last message on its way to each person: one that is written after it arrives after it. */
const queues = new Map<string, Promise<unknown>>()

/**
 * Sends a message, for the first time or again, and keeps it in each of its states, whether or not its chat stays
 * open. Settles with what became of it, and never fails: a failure is a state.
 */
export function deliverMessage(message: Written): Promise<Written> {
  const sending: Written = { ...message, id: message.key, status: 'SENDING' }
  storeOutgoing(sending)
  const before = queues.get(message.to)
  const done = (before ? before.then(() => send(sending)) : send(sending))
    .then(outcome => {
      const ended = end(message, outcome)
      if (ended.status === 'FAILED') tellElsewhere(ended)
      return ended
    })
    .finally(() => queues.get(message.to) === done && queues.delete(message.to))
  queues.set(message.to, done)
  return done
}

/**
 * Words become a message: from this moment it is kept, and sent whether or not its chat is open.
 * @param position where it stands among the messages that are on view.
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
