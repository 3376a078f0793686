import { randomUUID } from 'node:crypto'
import type { Certification } from '../src/api/merchant'
import { createSampleAddresses } from './addresses'
import { createSampleBargains, createSampleBargainOffers } from './bargains'
import { OneTimeCodes } from './codes'
import { createSampleFlashSales } from './flashSales'
import { createSampleCart, createSampleProducts } from './goods'
import { createSampleLedger, type BalanceChange, type BalanceType } from './ledger'
import { createSampleGroups } from './groups'
import type { ShopProductReview } from './goodsReviews'
import { createSampleOrders } from './orders'
import { PayPal } from './paypal'
import { createSamplePeople } from './people'
import { createSamplePromotion } from './promoter'
import { RefusedResponse, refuse, type Call } from './protocol'
import { Captchas } from './puzzles'
import { createSampleCheckIns, getCheckInTitle } from './checkIns'
import { sampleShopOrders } from './shopOrders'

/** The shared state of all features. It is kept while the sandbox runs. */
export class World {
  /** User ids by access token. */
  readonly tokens = new Map<string, number>()
  /** User ids by access token of the travel assistant's service. */
  readonly travelTokens = new Map<string, number>()
  /** Time in milliseconds until the travel assistant responds. Photo recognition takes a third of this time. */
  thinkingTime = 5000
  readonly people = createSamplePeople()
  readonly puzzles = new Captchas()
  readonly codes: OneTimeCodes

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
  readonly orders = createSampleOrders()
  /** Orders of the shop, newest first. */
  readonly shopOrders = sampleShopOrders()
  readonly addresses = createSampleAddresses()
  readonly paypal = new PayPal()
  /** The shop's products with their stock. */
  readonly goods = createSampleProducts()
  readonly cart = createSampleCart()
  /** Products whose price friends can cut. */
  readonly bargainOffers = createSampleBargainOffers(this.goods)
  /** The bargains that users have started, newest first. */
  readonly bargains = createSampleBargains(this.bargainOffers)
  /** The daily check-ins of all users, newest first. */
  readonly signIns = createSampleCheckIns()
  /** The users referred by the sample user, with their orders and commission. */
  readonly promotion = createSamplePromotion()
  /** All balance changes, newest first; see `book`. */
  readonly ledger: BalanceChange[] = [
    ...createSampleLedger(),
    ...this.promotion.entries,
    ...this.signIns.map((signIn): BalanceChange => ({
      uid: signIn.uid,
      holding: 'integral',
      amount: signIn.points,
      title: getCheckInTitle(signIn),
      at: signIn.at,
    })),
  ].sort((a, b) => b.at - a.at)
  readonly flashSales = createSampleFlashSales(this.goods)
  /** Groups that buy together. */
  readonly groups = createSampleGroups(this.goods)
  /** User reviews of the shop's products by product id, newest first. */
  readonly goodsReviews = new Map<number, ShopProductReview[]>()

  private readonly commands = new Map<string, { description: string; run: (...rest: string[]) => string }>()

  /** Uploaded files, kept while the sandbox runs. */
  readonly files: File[] = []

  constructor(
    /** Prints a line for the developer, such as a one-time code that was "sent". */
    readonly log: (line: string) => void = () => {},
  ) {
    this.codes = new OneTimeCodes(log)
    this.person(1)!.record.brokeragePrice = this.promotion.balance
  }

  person(uid: number | undefined) {
    return this.people.find(person => person.record.uid === uid)
  }

  /**
   * Adds an amount to a user's balance, or deducts it if negative. `title` is the reason, in three languages: "English
   * | العربية | 中文".
   */
  book(uid: number | undefined, holding: BalanceType, amount: number, title: string) {
    const { record } = this.person(uid) ?? refuse('There is no such user')
    record[holding] = Math.round(((record[holding] ?? 0) + amount) * 100) / 100
    if (amount) this.ledger.unshift({ uid: record.uid, holding, amount, title, at: Date.now() })
    return record[holding]
  }

  /** Returns the changes of a user's balance, newest first. */
  getBalanceChanges(uid: number | undefined, holding: BalanceType) {
    return this.ledger.filter(entry => entry.uid === uid && entry.holding === holding)
  }

  /** Stores an uploaded file and returns its URL. */
  storeFile(file: File | undefined) {
    return file ? `/pictures/sent/${this.files.push(file) - 1}` : refuse('No file arrived')
  }

  /**
   * Adds a console command for an action of another person, such as approving a payout. The returned text is printed.
   */
  addCommand(command: string, description: string, run: (...rest: string[]) => string) {
    this.commands.set(command, { description, run })
  }

  /** Runs a command entered on the console. */
  hear(line: string) {
    const [command = '', ...rest] = line.trim().split(/\s+/)
    if (!command) return
    const commandList = [...this.commands].map(([name, { description }]) => `${name} ${description}`)
    try {
      this.log(
        this.commands.get(command)?.run(...rest) ??
          `I know these words:\n${commandList.map(line => `    ${line}`).join('\n')}`,
      )
    } catch (error) {
      if (!(error instanceof RefusedResponse)) throw error
      this.log(error.message)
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

/** Marks a request that needs no sign-in. Its `uid` is set if the user is signed in. */
export const allowGuests = (answer: Answer) => ({ open: answer })

/** Returns the requested `page` of a list with `limit` rows. */
export function paginate<T>(rows: readonly T[], { query, body }: Call) {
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
