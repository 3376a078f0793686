import type { ConversationRow, MessageRow } from '../../src/api/message'
import { findContact } from '../companies'
import { SAMPLE_REPLIES, correspondents, selectTranslation } from '../correspondents'
import { refuse, type Call } from '../protocol'
import type { Feature } from '../world'

interface Message {
  id: number
  from: number
  to: number
  /** The text as written. */
  content: string
  /** Its translations by language. */
  text: Record<string, string>
  time: number
  isRead: boolean
}

interface Thread {
  id: number
  participants: number[]
  source: string
  messages: Message[]
}

const MINUTE = 60_000
/** How long people take to reply. */
const REPLY_DELAY_MS = 1500
const SUPPORT_UID = 900

/** Translations of all texts in the sample conversations. */
const phrases = new Map(
  [...SAMPLE_REPLIES, ...correspondents.flatMap(({ messages: lines }) => lines.map(({ text }) => text))].flatMap(text =>
    Object.values(text).map(words => [words, text]),
  ),
)

const message: Feature = world => {
  const threads: Thread[] = []
  const languages = new Map(correspondents.map(({ uid, lang }) => [uid, lang]))
  let lastId = 5000
  let lastReply = 0

  const findOrCreateThread = (
    uid: number,
    otherUid: number,
    source = otherUid === SUPPORT_UID ? 'USER_FEEDBACK' : 'TRADE',
  ) => {
    if (uid === otherUid) refuse('Nobody writes to themselves')
    const known = threads.find(({ participants }) => participants.includes(uid) && participants.includes(otherUid))
    if (known) return known
    const thread: Thread = { id: 7001 + threads.length, participants: [uid, otherUid], source, messages: [] }
    threads.push(thread)
    return thread
  }
  const addMessage = (
    thread: Thread,
    from: number,
    content: string,
    { text = phrases.get(content) ?? {}, time = Date.now(), isRead = false } = {},
  ) => {
    const message = {
      id: ++lastId,
      from,
      to: thread.participants.find(uid => uid !== from)!,
      content,
      text,
      time,
      isRead,
    }
    thread.messages.push(message)
    return message
  }

  for (const { uid, lang, source, minutesAgo: ago, unread, messages: lines } of correspondents) {
    const thread = findOrCreateThread(1, uid, source)
    let time = Date.now() - ago * MINUTE
    const times = lines.map((_, index) => {
      const messageTime = time
      time -= lines[lines.length - 1 - index]!.startsNewDay ? 1000 * MINUTE : 4 * MINUTE
      return messageTime
    })
    lines.forEach(({ text, isFromSampleUser: isAnswer }, index) =>
      addMessage(thread, isAnswer ? 1 : uid, selectTranslation(text, isAnswer ? 'en' : lang), {
        text,
        time: times.at(-1 - index),
        isRead: index < lines.length - unread,
      }),
    )
  }
  addMessage(findOrCreateThread(1, 2), 2, '你好，Amina！', {
    text: { en: 'Hello, Amina!', ar: 'مرحبًا أمينة!', zh: '你好，Amina！' },
    time: Date.now() - 2 * 1440 * MINUTE,
    isRead: true,
  })

  const getProfile = (uid: number) => {
    const person = world.person(uid)?.record ?? correspondents.find(correspondent => correspondent.uid === uid)
    const trader = findContact(uid)
    if (!person) return trader && { nickname: trader.name, avatar: trader.avatar, lang: trader.lang }
    return { nickname: person.nickname, avatar: person.avatar, lang: languages.get(uid) ?? 'en' }
  }
  /** Returns a message as seen by one of the two participants. */
  const toMessageRow = (message: Message, { uid, language }: Call): MessageRow => {
    const { id, from, to, content, text, time, isRead } = message
    const translated = selectTranslation(text, from === uid ? (languages.get(to) ?? 'en') : language)
    return {
      id,
      userId: from,
      nickname: getProfile(from)?.nickname,
      avatar: getProfile(from)?.avatar,
      content,
      translated: translated === content ? '' : translated,
      time,
      status: isRead ? 'READ' : 'UNREAD',
    }
  }
  const getRecipient = (uid: unknown) => Number(uid) || SUPPORT_UID
  const storeLanguage = ({ uid, language }: Call) => void (uid && languages.set(uid, language))

  function reply(thread: Thread, uid: number) {
    for (const message of thread.messages) if (message.to === uid) message.isRead = true
    const text = SAMPLE_REPLIES[lastReply++ % SAMPLE_REPLIES.length]!
    addMessage(thread, uid, selectTranslation(text, languages.get(uid) ?? 'en'), { text })
  }

  return {
    'GET user/basic': ({ query }) => getProfile(getRecipient(query.uid)) ?? refuse('There is no such user'),

    'GET message/list': call => {
      storeLanguage(call)
      const { source, page, size } = call.query
      const rows = threads
        .filter(
          ({ participants, messages, ...thread }) =>
            participants.includes(call.uid!) && messages.length && (source === 'ALL' || thread.source === source),
        )
        .sort((a, b) => b.messages.at(-1)!.time - a.messages.at(-1)!.time)
        .map(({ id, participants, messages, source }): ConversationRow => {
          const userId = participants.find(uid => uid !== call.uid)!
          const last = toMessageRow(messages.at(-1)!, call)
          return {
            id,
            userId,
            ...getProfile(userId),
            source,
            messageId: last.id,
            content: last.userId === call.uid ? last.content : last.translated || last.content,
            time: last.time,
            unread: messages.filter(({ to, isRead }) => to === call.uid && !isRead).length,
          }
        })
      return rows.slice((Number(page) - 1) * Number(size), Number(page) * Number(size))
    },

    'GET message/detail/list': call => {
      storeLanguage(call)
      const { userId, lastMessageId, pageSize } = call.query
      const before = Number(lastMessageId) || Infinity
      return findOrCreateThread(call.uid!, getRecipient(userId))
        .messages.filter(({ id }) => id < before)
        .slice(-Number(pageSize))
        .reverse()
        .map(message => toMessageRow(message, call))
    },

    'POST message/read': ({ uid, body: { ids = [], all, sessionId } }) => {
      for (const { id, messages } of threads) {
        for (const message of messages)
          if (message.to === uid && (ids.includes(message.id) || (all && String(id) === String(sessionId))))
            message.isRead = true
      }
    },

    'POST message/send': ({ uid, body: { receiverId, content, source } }) => {
      if (!String(content ?? '').trim()) refuse('There is nothing to send')
      const other = getRecipient(receiverId)
      const thread = findOrCreateThread(uid!, other, source)
      const { id } = addMessage(thread, uid!, content)
      if (!world.person(other)) setTimeout(reply, REPLY_DELAY_MS, thread, other).unref()
      return { id, status: 'SENT' }
    },
  }
}

export default message
