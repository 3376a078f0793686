import { sendMessage } from '@/api/message'
import { t } from '@/locale/translator'
import { isSignedIn, useAppStore } from '@/store/app'
import { showToast } from '@/utils/screen/dialogs'
import { topPage } from '@/utils/screen/pageStack'
import { comesTrue } from '@/utils/screen/wait'
import { serverNow } from '@/utils/server/clock'
import { mayHaveArrived, SignInRequiredError, wasGivenUp } from '@/utils/server/failure'
import { findEarlier, sendOnce } from '@/utils/server/sendOnce'
import { apart } from '@/utils/text/words'
import { askMessages } from './answers'
import { addMessage, addMessages, PAGE, type Chat } from './chatMessages'
import { updateLastMessage } from './chatSessions'
import { earliest, inOrder, isNamed, type ChatMessage, type Written } from './messages'
import { findWritten, keepWritten, unsentBy, writtenIn } from './outbox'
import { personOf } from './support'

/** How long one question for a message may take. */
const PATIENCE = 10_000

type Outcome = Partial<Written>

const chatOf = ({ uid, to }: Written) => ({ uid, userId: to })

/** Looks for a message in its conversation; fails where nobody can tell. */
async function find(message: Written): Promise<Outcome | undefined> {
  // its chat may be open, and have seen it
  const seen = findWritten(message.key)
  if (seen && isNamed(seen)) return seen
  const rows: ChatMessage[] = []
  for (;;) {
    const { rows: more, isStart } = await askMessages(chatOf(message), { lastMessageId: rows[0]?.id, pageSize: PAGE }, { signal: AbortSignal.timeout(PATIENCE), quiet: true })
    const older = more.filter(({ id }) => !rows.some(row => row.id === id)).sort(inOrder)
    rows.unshift(...older)
    if (!isStart && older.length && older[0]!.time >= earliest(message)) continue
    const others = writtenIn(chatOf(message)).filter(({ key }) => key !== message.key)
    const copy = (await addMessages(chatOf(message), { rows, isStart }, [message, ...others])).find(({ key }) => key === message.key)
    return copy && { id: copy.id, status: copy.status }
  }
}

async function send(message: Written): Promise<Outcome> {
  const { uid, to, content, source } = message
  // what waited is not sent in the name of somebody who has signed in meanwhile
  if (!isSignedIn(uid)) return { status: 'FAILED' }
  if (message.mayHaveArrived) {
    try {
      const found = await findEarlier(() => find(message))
      if (found) return found
    } catch {
      return { status: 'FAILED' }
    }
  }
  const writtenAt = serverNow()
  try {
    return await sendOnce(
      async () => ({ status: 'SENT', ...(await sendMessage({ receiverId: to, content, source: source || 'TRAVEL_PRODUCT', type: 'text' })).data }),
      () => find({ ...message, writtenAt }),
    )
  } catch (failure) {
    if (!(failure instanceof SignInRequiredError)) return { status: 'FAILED', writtenAt, mayHaveArrived: mayHaveArrived(failure) || wasGivenUp(failure) }
    const user = useAppStore()
    await comesTrue(() => user.isLogin && user.uid !== undefined)
    return send(message)
  }
}

/** Keeps what became of a message. */
function end(message: Written, outcome: Outcome) {
  const now = findWritten(message.key)
  // the user has deleted their data meanwhile
  if (!now) return { ...message, ...outcome }
  const ended = isNamed(now) ? now : { ...now, ...outcome }
  keepWritten(ended)
  // whoever has left this phone leaves nothing on it
  if (isNamed(ended) && isSignedIn(ended.uid)) void addMessage(chatOf(ended), ended)
  if (ended.status !== 'FAILED') void updateLastMessage(chatOf(ended), ended)
  return ended
}

/** Asks for the messages that went out and got no answer. It sends none again. */
export async function findUnanswered(uid: string) {
  for (const message of unsentBy(uid)) {
    const found = message.status === 'FAILED' && message.mayHaveArrived && (await findEarlier(() => find(message)).catch(() => undefined))
    if (found) end(message, found)
  }
}

/** Whoever has left the chat would not see the mark. */
function tellElsewhere({ uid, to, name, mayHaveArrived }: Written) {
  const page = topPage()
  const isInChat = page?.path === '/pages/message/chat' && personOf(page.query.userId) === personOf(to)
  if (isInChat || !isSignedIn(uid)) return
  showToast({ text: name ? t(mayHaveArrived ? 'chat.unsureElsewhere' : 'chat.unsentElsewhere', { name: apart(name) }) : t('chat.sendErrorLog'), duration: 4000 })
}

/** The last message on its way to each person: one that is written after it arrives after it. */
const queues = new Map<string, Promise<unknown>>()

/**
 * Sends a message, for the first time or again, and keeps it in each of its states, whether or not its chat stays
 * open. Settles with what became of it, and never fails: a failure is a state.
 */
export function deliver(message: Written): Promise<Written> {
  const sending: Written = { ...message, id: message.key, status: 'SENDING' }
  keepWritten(sending)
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
 * @param place where it stands among the messages that are on view.
 */
export function say({ uid, userId, name, source }: Chat, words: string, place: Partial<Pick<Written, 'time' | 'after'>> = {}) {
  const { nickname, avatar } = useAppStore().userInfo
  const writtenAt = serverNow()
  const key = `${writtenAt}_${Math.random().toString(36).slice(2, 11)}`
  return deliver({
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
    content: words.trim(),
    time: writtenAt,
    writtenAt,
    status: 'SENDING',
    ...place,
  })
}
