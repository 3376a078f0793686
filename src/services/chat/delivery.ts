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
import { findOutgoingMessage, storeOutgoingMessage, getUnsentMessagesOfUser, getOutgoingMessagesOfChat } from './outbox'
import { getContactId } from './support'

/** Timeout of one request for messages. */
const FETCH_TIMEOUT_MS = 10_000

type DeliveryResult = Partial<Written>

const getParticipants = ({ uid, to }: Written) => ({ uid, userId: to })

/** Looks for a message in the conversation on the server. Throws if the conversation cannot be loaded. */
async function findDelivered(message: Written): Promise<DeliveryResult | undefined> {
  // an open chat may already have loaded the message
  const localMessage = findOutgoingMessage(message.key)
  if (localMessage && hasServerId(localMessage)) return localMessage
  const rows: ChatMessage[] = []
  for (;;) {
    const { rows: fetchedRows, isStart } = await fetchMessages(
      getParticipants(message),
      { lastMessageId: rows[0]?.id, pageSize: MESSAGES_PER_PAGE },
      { signal: AbortSignal.timeout(FETCH_TIMEOUT_MS), isBackground: true },
    )
    const olderRows = fetchedRows.filter(({ id }) => !rows.some(row => row.id === id)).sort(compareMessages)
    rows.unshift(...olderRows)
    if (!isStart && olderRows.length && olderRows[0]!.time >= getEarliestServerTime(message)) continue
    const otherMessages = getOutgoingMessagesOfChat(getParticipants(message)).filter(({ key }) => key !== message.key)
    const deliveredMessage = (
      await addMessages(getParticipants(message), { rows, isStart }, [message, ...otherMessages])
    ).find(({ key }) => key === message.key)
    return deliveredMessage && { id: deliveredMessage.id, status: deliveredMessage.status }
  }
}

async function sendQueuedMessage(message: Written): Promise<DeliveryResult> {
  const { uid, to, content, source } = message
  // another user may have signed in while the message was waiting for the previous one
  if (!isCurrentUser(uid)) return { status: 'FAILED' }
  if (message.mayHaveArrived) {
    try {
      const previousResult = await findPreviousResult(() => findDelivered(message))
      if (previousResult) return previousResult
    } catch {
      return { status: 'FAILED' }
    }
  }
  const writtenAt = getServerTime()
  try {
    return await sendOnce(
      async () => ({
        status: 'SENT',
        ...(await sendMessage({ receiverId: to, content, source: source || 'TRAVEL_PRODUCT', type: 'text' })).data,
      }),
      () => findDelivered({ ...message, writtenAt }),
    )
  } catch (error) {
    if (!(error instanceof SignInRequiredError))
      return { status: 'FAILED', writtenAt, mayHaveArrived: mayHaveArrived(error) || isAborted(error) }
    const store = useAppStore()
    await waitUntil(() => store.isLogin && store.uid !== undefined)
    return sendQueuedMessage(message)
  }
}

/** Stores the result of sending a message, and returns the message with it. */
function storeDeliveryResult(message: Written, result: DeliveryResult) {
  const storedMessage = findOutgoingMessage(message.key)
  // the user has deleted their data meanwhile
  if (!storedMessage) return { ...message, ...result }
  const updatedMessage = hasServerId(storedMessage) ? storedMessage : { ...storedMessage, ...result }
  storeOutgoingMessage(updatedMessage)
  // store no messages of a user who has signed out
  if (hasServerId(updatedMessage) && isCurrentUser(updatedMessage.uid))
    void addMessage(getParticipants(updatedMessage), updatedMessage)
  if (updatedMessage.status !== 'FAILED') void updateLastMessage(getParticipants(updatedMessage), updatedMessage)
  return updatedMessage
}

/** After this time, a message that is not on the server is no longer on its way. */
const MAX_DELIVERY_MS = 3_600_000

/** Checks whether messages whose response was lost have arrived on the server. Sends none of them again. */
export async function resolveUnconfirmedMessages(uid: string) {
  for (const message of getUnsentMessagesOfUser(uid)) {
    if (message.status !== 'FAILED' || !message.mayHaveArrived) continue
    const isLastSearch = getServerTime() - message.writtenAt > MAX_DELIVERY_MS
    try {
      const result = await findPreviousResult(() => findDelivered(message))
      if (result) storeDeliveryResult(message, result)
      // the user may have sent it again during the search
      else if (isLastSearch && findOutgoingMessage(message.key) === message)
        storeOutgoingMessage({ ...message, mayHaveArrived: false })
    } catch {
      // the server could not be asked: the next call looks again
    }
  }
}

/** Tells the user that a message could not be sent, unless its chat is open, which marks the message itself. */
function showUnsentToast({ uid, to, name, mayHaveArrived }: Written) {
  const page = getTopPage()
  const isInChat = page?.path === '/pages/message/chat' && getContactId(page.query.userId) === getContactId(to)
  if (isInChat || !isCurrentUser(uid)) return
  showToast({
    text: name
      ? t(mayHaveArrived ? 'chat.unsureElsewhere' : 'chat.unsentElsewhere', { name: isolateBidi(name) })
      : t('chat.sendErrorLog'),
    duration: 4000,
  })
}

/** The last message to each person that is being sent. The next one waits for it, so that messages arrive in order. */
const lastDeliveries = new Map<string, Promise<unknown>>()

/**
 * Sends or resends a message and stores each change of its status, even if its chat is closed. Never rejects: after an
 * error, the returned message has the status "FAILED". If the session has expired, waits until the user has signed in
 * again.
 */
export function deliverMessage(message: Written): Promise<Written> {
  const sending: Written = { ...message, id: message.key, status: 'SENDING' }
  storeOutgoingMessage(sending)
  const previousDelivery = lastDeliveries.get(message.to)
  const delivery = (
    previousDelivery ? previousDelivery.then(() => sendQueuedMessage(sending)) : sendQueuedMessage(sending)
  )
    .then(result => {
      const updatedMessage = storeDeliveryResult(message, result)
      if (updatedMessage.status === 'FAILED') showUnsentToast(updatedMessage)
      return updatedMessage
    })
    .finally(() => lastDeliveries.get(message.to) === delivery && lastDeliveries.delete(message.to))
  lastDeliveries.set(message.to, delivery)
  return delivery
}

/**
 * Creates a message from a text, stores it and sends it.
 * @param position `time` determines where the chat shows the message; `after` is the earliest time that it can have on
 * the server.
 */
export function sendText(
  { uid, userId, name, source }: Chat,
  text: string,
  position: Partial<Pick<Written, 'time' | 'after'>> = {},
) {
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
