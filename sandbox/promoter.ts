/*
 * Builds the sample data of one promoter, the user with id 1: the referred members, their orders,
 * the commission on each order and the payouts made from it. The steps depend on each other in
 * this order, because order times are derived from joining times and the balance is the running
 * sum of commissions. All times are counted back from the current clock and nothing is random, so
 * a new sandbox gets the same pattern with recent dates.
 */
import { roundToCents } from './goods'
import type { BalanceChange } from './ledger'

/** A user referred by the sample promoter, directly or indirectly. */
export interface Member {
  uid: number
  nickname: string
  avatar: string
  joined: number
  /** 0: referred directly; 1: referred by one of these users. */
  grade: 0 | 1
  inviter: number
}

/** A member's order, with the promoter's commission. */
export interface MemberOrder {
  member: Member
  orderNumber: string
  amount: number
  commission: number
  at: number
}

/** A promoter's payout request: rejected, under review or paid. */
interface Payout {
  id: number
  uid: number
  status: -1 | 0 | 1
  extractPrice: number
  at: number
}

const DAY = 86_400_000

/**
 * A name's position decides its user id, grade, avatar and number of orders, so a name inserted in
 * the middle changes everyone after it.
 */
const NAMES = `
Yusuf Mansoor, Aisha Karimova, Omar Haddad, 马国强, Siti Nurhaliza, Elif Yılmaz, Karim Benali, Fatima Zahra, Bilal Ahmed, Nur Aisyah,
Hassan Raza, Layla Al-Masri, Ibrahim Keita, 王雪梅, Zaynab Noor, Tariq Aziz, Мариям Ахметова, Khalid Rahman, Amira Saleh, Rizky Pratama,
Sara Bennett, علي الحسن, Noor Jahan, Emre Demir, Dewi Lestari, Mustafa Kaya, Hana Suleiman, Idris Bello, 马晓燕, Salma Idrissi,
Rashid Khan, مريم العلي, Putri Ayu, Anwar Siddiqui, Leila Hosseini, Adam Novak, Imane Cherif, Farid Musa, Yasmin Osman, 李建国,
Samir Nasser, Khadija Diallo, Reza Karimi, Aminah Yusof, Hamza Sheikh, Rania Farouk, Daud Ismail, Sofia Rahimi, Ismail Traoré, Nadia Qureshi,
Jamal Aden, Rukhsana Begum, Murat Aslan, Iman Abdullah, 马丽, Ahmad Fauzi, Zara Malik, Nabil Hakim, Sumaya Ali, Tomás Ibrahim`
  .split(',')
  .map(name => name.trim())

const FACES = [
  'man-beard-medium',
  'woman-with-headscarf-light',
  'man-medium-dark',
  'woman-with-headscarf-medium-dark',
  '',
  'man-medium-light',
  'woman-with-headscarf-medium',
  'man-beard-medium-dark',
  '',
]
const FIRST_GRADE_COUNT = 24

export const getAvatarUrl = (index: number) =>
  FACES[index % FACES.length] ? `/pictures/person/${FACES[index % FACES.length]}.jpg` : ''

/** 60 users in two grades, newest first. */
const sampleTeam = (): Member[] =>
  NAMES.map((nickname, index) => {
    const grade = index < FIRST_GRADE_COUNT ? 0 : 1
    // The inviters of the second grade get the ids 2001 to 2011, which belong to the first grade
    // as long as FIRST_GRADE_COUNT is at least 11.
    return {
      uid: 2001 + index,
      nickname,
      avatar: getAvatarUrl(index),
      joined: Date.now() - (grade ? 9 : 6) * ((index % FIRST_GRADE_COUNT) + 1) * DAY - index * 97 * 60_000,
      grade,
      inviter: grade ? 2001 + (index % 11) : 1,
    }
  })

/** The members' orders, newest first. The commission is 10 percent, or 5 percent for the second grade. */
function sampleMemberOrders(team: readonly Member[]): MemberOrder[] {
  const orders = team.flatMap((member, index) =>
    Array.from({ length: (index * 5) % 6 }, (_, orderIndex) => {
      const amount = [24.9, 38, 62, 14, 118.5, 46, 19.8][(index + orderIndex * 3) % 7]!
      // The divisor is the number of orders plus 0.4, which keeps the last order in the past: the
      // fifth of five lies at 5/5.4 of the time since joining.
      const at = Math.round(
        member.joined + ((Date.now() - member.joined) * (orderIndex + 1)) / (((index * 5) % 6) + 0.4),
      )
      return { member, amount, commission: Math.round(amount * (member.grade ? 5 : 10)) / 100, at, orderNumber: '' }
    }),
  )
  // Numbers are given only after sorting, because the suffix counts down from 1000 and newer
  // orders must have higher ones.
  return orders
    .sort((one, other) => other.at - one.at)
    .map((order, index) => ({
      ...order,
      orderNumber: `TS${new Date(order.at).toISOString().slice(0, 10).replaceAll('-', '')}${String(1000 - index)}`,
    }))
}

/**
 * Creates the payouts, one for each time that the balance was high enough. One was rejected, and the latest is under
 * review.
 */
function samplePayouts(orders: readonly MemberOrder[]) {
  const payouts: Payout[] = []
  const entries: BalanceChange[] = []
  let balance = 0
  const addEntry = (amount: number, at: number, title: string) => {
    balance += amount
    entries.unshift({ uid: 1, holding: 'brokeragePrice', amount, title, at })
  }
  // Oldest first, because the balance has to grow in the order of time; `unshift` then leaves both
  // lists newest first.
  for (const { commission, at, member } of orders.toReversed()) {
    addEntry(commission, at, `Order by ${member.nickname} | طلب ${member.nickname} | ${member.nickname} 的订单`)
    if (balance < 130) continue
    payouts.unshift({
      id: payouts.length + 1,
      uid: 1,
      status: payouts.length === 1 ? -1 : 1,
      extractPrice: 100,
      at: at + 60_000,
    })
    addEntry(-100, at + 60_000, 'Withdrawal | سحب | 提现')
    // The second payout is the rejected one, so its 100 are booked back. The balance is then at
    // least 130 again, and the next order triggers another payout.
    if (payouts.length === 2) addEntry(100, at + 120_000, 'Withdrawal refused | سحب مرفوض | 提现未通过')
  }
  payouts[0]!.status = 0
  return { payouts, entries, balance: roundToCents(balance) }
}

export function createSamplePromotion() {
  const team = sampleTeam()
  const orders = sampleMemberOrders(team)
  return { team, orders, ...samplePayouts(orders) }
}
