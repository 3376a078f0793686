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

/** The shared state of all features. It is kept while the sandbox runs. */
export class World {
  /** User ids by access token. */
  readonly tokens = new Map<string, number>()
  /** User ids by access token of the travel assistant's service. */
  readonly travelTokens = new Map<string, number>()
  /** Milliseconds until the travel assistant responds. Photo recognition takes a third of this. */
  thinkingTime = 5000
  readonly people = samplePeople()
  readonly puzzles = new Puzzles()
  readonly codes: Codes

  /** Items that users marked or follow, as "uid:type:id" (see `user/action`). */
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
  /** The users' own companies by user id, in the format of the app's forms. */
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
  /** Certification status by user id. */
  readonly certifications = new Map<number, Certification>()
  /** Orders of the order service, newest first. */
  readonly orders = sampleOrders()
  /** Newest first. */
  readonly shopOrders = sampleShopOrders()
  readonly addresses = sampleAddresses()
  readonly paypal = new PayPal()
  /** The shop's products with their stock. */
  readonly goods = sampleGoods()
  readonly cart = sampleCart()
  /** Products with bargains, and the users' bargains, newest first. */
  readonly bargainOffers = sampleOffers(this.goods)
  readonly bargains = sampleBargains(this.bargainOffers)
  /** The daily check-ins of all users, newest first. */
  readonly signIns = sampleSignIns()
  /** The users referred by the sample user, with their orders and commission. */
  readonly promotion = samplePromotion()
  /** All balance changes, newest first; see `book`. */
  readonly ledger = [
    ...sampleLedger(),
    ...this.promotion.entries,
    ...this.signIns.map(signIn => ({ uid: signIn.uid, holding: 'integral' as const, amount: signIn.points, title: signInTitle(signIn), at: signIn.at })),
  ].sort((one, other) => other.at - one.at)
  readonly flashSales = sampleSales(this.goods)
  /** Groups that buy together. */
  readonly groups = sampleGroups(this.goods)
  /** User reviews of the shop's products by product id, newest first. */
  readonly goodsReviews = new Map<number, GoodsReview[]>()

  private readonly words = new Map<string, { meaning: string; act: (...rest: string[]) => string }>()

  /** Uploaded files, kept while the sandbox runs. */
  readonly files: File[] = []

  constructor(
    /** Prints information for the developer, such as a code that was "sent". */
    readonly say: (line: string) => void = () => {},
  ) {
    this.codes = new Codes(say)
    this.person(1)!.record.brokeragePrice = this.promotion.held
  }

  person(uid: number | undefined) {
    return this.people.find(person => person.record.uid === uid)
  }

  /** Adds an amount to a user's balance, or deducts it if negative. The title is the reason: "English | العربية | 中文". */
  book(uid: number | undefined, holding: Holding, amount: number, title: string) {
    const { record } = this.person(uid) ?? refuse('There is no such user')
    record[holding] = Math.round(((record[holding] ?? 0) + amount) * 100) / 100
    if (amount) this.ledger.unshift({ uid: record.uid, holding, amount, title, at: Date.now() })
    return record[holding]
  }

  /** Returns the changes of a user's balance, newest first. */
  entriesOf(uid: number | undefined, holding: Holding) {
    return this.ledger.filter(entry => entry.uid === uid && entry.holding === holding)
  }

  /** Stores an uploaded file and returns its URL. */
  keep(file: File | undefined) {
    return file ? `/pictures/sent/${this.files.push(file) - 1}` : refuse('No file arrived')
  }

  /** Adds a console command for an action of another person, such as approving a payout. The returned text is printed. */
  onWord(word: string, meaning: string, act: (...rest: string[]) => string) {
    this.words.set(word, { meaning, act })
  }

  /** Runs a command entered on the console. */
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

/** A feature's responses by "METHOD path". Each function returns the `data`. A path may contain `:names`. */
type Answers = Record<string, Answer | { open: Answer }>
export type Feature = (world: World) => Answers

/** Allows requests without a sign-in; `uid` is set if the user is signed in. */
export const open = (answer: Answer) => ({ open: answer })

/** Returns the requested `page` of a list with `limit` rows. */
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
