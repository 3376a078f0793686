/*
 * Runs conversations between two people in memory, starting with those of the sample
 * correspondents. Threads are found or created by threadOf, letters are added by write, and show
 * turns them into rows as the caller sees them. A message to somebody who is not a person of the
 * world is answered automatically after a moment, which also marks the letters to that side as
 * read.
 */
import type { ConversationRow, MessageRow } from '../../src/api/message'
import { traderOf } from '../companies'
import { ANSWERS, correspondents, inLanguage } from '../correspondents'
import { refuse, type Call } from '../protocol'
import type { Feature } from '../world'

interface Letter {
  id: number
  from: number
  to: number
  /** The original text, and its translations. */
  content: string
  /**
   * Keyed by language, and empty for text that is not among the phrases.
   */
  text: Record<string, string>
  time: number
  isRead: boolean
}

interface Thread {
  id: number
  between: number[]
  source: string
  letters: Letter[]
}

const MINUTE = 60_000
/** Time until people reply, in milliseconds. */
const MOMENT = 1500
/**
 * The uid used when a request names no usable one.
 */
const SUPPORT = 900

/** Translations of all texts in the sample conversations. */
const phrases = new Map([...ANSWERS, ...correspondents.flatMap(({ lines }) => lines.map(({ text }) => text))].flatMap(text => Object.values(text).map(words => [words, text])))

const message: Feature = world => {
  const threads: Thread[] = []
  // The language each person reads; remember updates it whenever somebody opens a list.
  const languages = new Map(correspondents.map(({ uid, lang }) => [uid, lang]))
  // Ids rise in the order of writing, which paging by lastMessageId relies on.
  let lastId = 5000
  let lastAnswer = 0

  // Finds the thread whichever side asks. The source counts only when a thread is created.
  const threadOf = (one: number, other: number, source = 'TRADE') => {
    if (one === other) refuse('Nobody writes to themselves')
    const known = threads.find(({ between }) => between.includes(one) && between.includes(other))
    if (known) return known
    // Counting works as an id because threads are never removed.
    const thread: Thread = { id: 7001 + threads.length, between: [one, other], source, letters: [] }
    threads.push(thread)
    return thread
  }
  const write = (thread: Thread, from: number, content: string, { text = phrases.get(content) ?? {}, time = Date.now(), isRead = false } = {}) => {
    const letter = { id: ++lastId, from, to: thread.between.find(uid => uid !== from)!, content, text, time, isRead }
    thread.letters.push(letter)
    return letter
  }

  for (const { uid, lang, source, ago, unread, lines } of correspondents) {
    const thread = threadOf(1, uid, source)
    let time = Date.now() - ago * MINUTE
    const times = lines.map((_, index) => {
      const mine = time
      time -= lines[lines.length - 1 - index]!.isLater ? 1000 * MINUTE : 4 * MINUTE
      return mine
    })
    // The times are in reverse order, so the first of three lines takes times[2]. With 5 lines and
    // 2 unread, those at index 3 and 4 stay unread.
    lines.forEach(({ text, isAnswer }, index) =>
      write(thread, isAnswer ? 1 : uid, inLanguage(text, isAnswer ? 'en' : lang), { text, time: times.at(-1 - index), isRead: index < lines.length - unread }),
    )
  }
  write(threadOf(1, 2), 2, '你好，Amina！', { text: { en: 'Hello, Amina!', ar: 'مرحبًا أمينة!', zh: '你好，Amina！' }, time: Date.now() - 2 * 1440 * MINUTE, isRead: true })

  // Looks for a person, then a correspondent, then a trader, and returns a falsy value if there is
  // none.
  const profile = (uid: number) => {
    const person = world.person(uid)?.record ?? correspondents.find(one => one.uid === uid)
    const trader = traderOf(uid)
    if (!person) return trader && { nickname: trader.name, avatar: trader.avatar, lang: trader.lang }
    return { nickname: person.nickname, avatar: person.avatar, lang: languages.get(uid) ?? 'en' }
  }
  /** Returns a message as seen by one of the two participants. */
  const show = (letter: Letter, { uid, language }: Call): MessageRow => {
    const { id, from, to, content, text, time, isRead } = letter
    // Own messages are translated into the language of the recipient, received ones into that of
    // the caller.
    const translated = inLanguage(text, from === uid ? (languages.get(to) ?? 'en') : language)
    return {
      id,
      userId: from,
      nickname: profile(from)?.nickname,
      avatar: profile(from)?.avatar,
      content,
      translated: translated === content ? '' : translated,
      time,
      status: isRead ? 'READ' : 'UNREAD',
    }
  }
  // A missing uid, 0 or text that is not a number leads to SUPPORT.
  const known = (given: unknown) => Number(given) || SUPPORT
  const remember = ({ uid, language }: Call) => void (uid && languages.set(uid, language))

  function answer(thread: Thread, uid: number) {
    for (const letter of thread.letters) if (letter.to === uid) letter.isRead = true
    const text = ANSWERS[lastAnswer++ % ANSWERS.length]!
    write(thread, uid, inLanguage(text, languages.get(uid) ?? 'en'), { text })
  }

  return {
    'GET user/basic': ({ query }) => profile(known(query.uid)) ?? refuse('There is no such user'),

    'GET message/list': call => {
      remember(call)
      const { source, page, size } = call.query
      // Opening the details creates threads without letters. They have to be dropped before the
      // sort, which reads the last letter of each.
      const rows = threads
        .filter(({ between, letters, ...thread }) => between.includes(call.uid!) && letters.length && (source === 'ALL' || thread.source === source))
        .sort((a, b) => b.letters.at(-1)!.time - a.letters.at(-1)!.time)
        .map(({ id, between, letters, source }): ConversationRow => {
          const userId = between.find(uid => uid !== call.uid)!
          const last = show(letters.at(-1)!, call)
          return {
            id,
            userId,
            ...profile(userId),
            source,
            messageId: last.id,
            content: last.userId === call.uid ? last.content : last.translated || last.content,
            time: last.time,
            unread: letters.filter(({ to, isRead }) => to === call.uid && !isRead).length,
          }
        })
      return rows.slice((Number(page) - 1) * Number(size), Number(page) * Number(size))
    },

    'GET message/detail/list': call => {
      remember(call)
      const { userId, lastMessageId, pageSize } = call.query
      // Without lastMessageId the newest letters are returned. With ids 1 to 5, lastMessageId 4
      // and pageSize 2, the result is 3, 2.
      const before = Number(lastMessageId) || Infinity
      return threadOf(call.uid!, known(userId))
        .letters.filter(({ id }) => id < before)
        .slice(-Number(pageSize))
        .reverse()
        .map(letter => show(letter, call))
    },

    'POST message/read': ({ uid, body: { ids = [], all, sessionId } }) => {
      // Only letters addressed to the caller change, whatever ids are sent.
      for (const { id, letters } of threads) {
        for (const letter of letters) if (letter.to === uid && (ids.includes(letter.id) || (all && String(id) === String(sessionId)))) letter.isRead = true
      }
    },

    'POST message/send': ({ uid, body: { receiverId, content, source } }) => {
      if (!String(content ?? '').trim()) refuse('There is nothing to send')
      const other = known(receiverId)
      const thread = threadOf(uid!, other, source)
      const { id } = write(thread, uid!, content)
      // The unref lets the process exit without waiting for the reply.
      if (!world.person(other)) setTimeout(answer, MOMENT, thread, other).unref()
      return { id, status: 'SENT' }
    },
  }
}

export default message
