import { randomUUID } from 'node:crypto'
import type { Certification } from '../src/api/merchant'
import { sampleAddresses } from './addresses'
import { sampleBargains, sampleOffers } from './bargains'
import { Codes } from './codes'
import { sampleSales } from './flashSales'
import { sampleCart, sampleGoods } from './goods'
import { sampleLedger, type Holding } from './ledger'
import { sampleGroups } from './groups'
import type { GoodsReview } from './goodsReviews'
import { sampleOrders } from './orders'
import { PayPal } from './paypal'
import { samplePeople } from './people'
import { samplePromotion } from './promoter'
import { Refusal, refuse, type Call } from './protocol'
import { Puzzles } from './puzzles'
import { sampleSignIns, signInTitle } from './signIns'
import { sampleShopOrders } from './shopOrders'

/** What all features of one sandbox share. It lives as long as the sandbox runs. */
export class World {
  /** Sign-ins by their token. */
  readonly tokens = new Map<string, number>()
  /** The same for the AI-travel service. */
  readonly travelTokens = new Map<string, number>()
  /** Milliseconds that the travel assistant takes for an answer; a photo is read in a third of them. */
  thinkingTime = 5000
  readonly people = samplePeople()
  readonly puzzles = new Puzzles()
  readonly codes: Codes

  /** What users keep or follow: "uid:type:id" (see `user/action`). */
  readonly marked = new Set([
    '1:TRAVEL_PRODUCT:1',
    '1:TRAVEL_PRODUCT:14',
    '1:PURCHASE_ORDER:5001',
    '1:PURCHASE_ORDER:5011',
    '1:BUYER:304',
    '1:COUPON:6',
    '1:COUPON:7',
    '1:COUPON:8',
    '1:COUPON:9',
    '1:COUPON:10',
    '1:SPENT_COUPON:2',
  ])
  /** The users' own companies by the user's id, as their forms keep them. */
  readonly ownCompanies = new Map<number | undefined, Record<string, string>>([
    [
      1,
      {
        companyName: 'Rahman Halal Foods Sdn. Bhd.',
        companyAddress: '18 Jalan Masjid India, 50100 Kuala Lumpur',
        companyWebsite: 'www.rahmanfoods.example',
        contactPosition: 'Purchasing Manager',
        contactPhone: '+60 12-345 6789',
        contactEmail: 'amina@rahmanfoods.example',
      },
    ],
  ])
  /** How far they are certified. */
  readonly certifications = new Map<number, Certification>()
  /** Orders of the order service, the newest first. */
  readonly orders = sampleOrders()
  /** The newest first. */
  readonly shopOrders = sampleShopOrders()
  readonly addresses = sampleAddresses()
  readonly paypal = new PayPal()
  /** What the shop sells, with its stocks. */
  readonly goods = sampleGoods()
  readonly cart = sampleCart()
  /** What friends can cut the price of, and whose price they cut, the newest first. */
  readonly bargainOffers = sampleOffers(this.goods)
  readonly bargains = sampleBargains(this.bargainOffers)
  /** The daily sign-ins of all users, the newest first. */
  readonly signIns = sampleSignIns()
  /** Whom the sample user has brought, and what came of it. */
  readonly promotion = samplePromotion()
  /** Why users have what they have, the newest first: see `book`. */
  readonly ledger = [
    ...sampleLedger(),
    ...this.promotion.entries,
    ...this.signIns.map(signIn => ({ uid: signIn.uid, holding: 'integral' as const, amount: signIn.points, title: signInTitle(signIn), at: signIn.at })),
  ].sort((one, other) => other.at - one.at)
  readonly flashSales = sampleSales(this.goods)
  /** People who buy together. */
  readonly groups = sampleGroups(this.goods)
  /** What users wrote about the shop's goods, by their ids, the newest first. */
  readonly goodsReviews = new Map<number, GoodsReview[]>()

  private readonly words = new Map<string, { meaning: string; act: (...rest: string[]) => string }>()

  /** What users sent, to be shown again for as long as the sandbox runs. */
  readonly files: File[] = []

  constructor(
    /** Prints what a person at the sandbox needs to know, such as a code that was "sent". */
    readonly say: (line: string) => void = () => {},
  ) {
    this.codes = new Codes(say)
    this.person(1)!.record.brokeragePrice = this.promotion.held
  }

  person(uid: number | undefined) {
    return this.people.find(person => person.record.uid === uid)
  }

  /** Gives a user something, or takes it with an amount below 0; the title tells what for: "English | العربية | 中文". */
  book(uid: number | undefined, holding: Holding, amount: number, title: string) {
    const { record } = this.person(uid) ?? refuse('There is no such user')
    record[holding] = Math.round(((record[holding] ?? 0) + amount) * 100) / 100
    if (amount) this.ledger.unshift({ uid: record.uid, holding, amount, title, at: Date.now() })
    return record[holding]
  }

  /** Why a user has as much of something, the newest first. */
  entriesOf(uid: number | undefined, holding: Holding) {
    return this.ledger.filter(entry => entry.uid === uid && entry.holding === holding)
  }

  /** Keeps a file that came with a call; gives its address. */
  keep(file: File | undefined) {
    return file ? `/pictures/sent/${this.files.push(file) - 1}` : refuse('No file arrived')
  }

  /** Lets a word on the sandbox's console do what other people would, such as paying something out. Its answer is printed. */
  onWord(word: string, meaning: string, act: (...rest: string[]) => string) {
    this.words.set(word, { meaning, act })
  }

  /** A line that was typed on the console. */
  hear(line: string) {
    const [word = '', ...rest] = line.trim().split(/\s+/)
    if (!word) return
    const known = [...this.words].map(([name, { meaning }]) => `${name} ${meaning}`)
    try {
      this.say(this.words.get(word)?.act(...rest) ?? `I know these words:\n${known.map(each => `    ${each}`).join('\n')}`)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      this.say(error.message)
    }
  }

  signIn(uid: number) {
    const token = randomUUID().replaceAll('-', '')
    this.tokens.set(token, uid)
    return token
  }
}

type Answer = (call: Call) => unknown

/** A feature's answers: "METHOD path" with what each gives as `data`. A path may hold `:names`. */
type Answers = Record<string, Answer | { open: Answer }>
export type Feature = (world: World) => Answers

/** Answered without a sign-in as well; `uid` tells who asks, if anybody. */
export const open = (answer: Answer) => ({ open: answer })

/** One page of a list, as `page` and `limit` ask for it. */
export function pageOf<T>(rows: readonly T[], { query, body }: Call) {
  const page = Math.max(1, Number(query.page ?? body.page) || 1)
  const limit = Math.max(1, Number(query.limit ?? query.size ?? body.limit ?? body.size) || 10)
  return {
    list: rows.slice((page - 1) * limit, page * limit),
    page,
    limit,
    total: rows.length,
    totalPage: Math.ceil(rows.length / limit),
  }
}
