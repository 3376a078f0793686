import type { RestaurantSummary } from '@/api/restaurant'
import { money } from '@/utils/text/money'

/** What one person spends, also where it is no plain number ("50-80"); empty where nobody knows. */
export const formatPricePerPerson = ({ averagePrice, priceSymbol = '' }: Pick<RestaurantSummary, 'averagePrice' | 'priceSymbol'>) =>
  averagePrice ? money(averagePrice, { sign: priceSymbol }, { short: true }) || `\u2066${priceSymbol}${averagePrice}\u2069` : ''
