import type { RestaurantSummary } from '@/api/restaurant'
import { money } from '@/utils/text/money'

/** Formats the average price per person, which may also be a range ("50-80"). Returns an empty string if it is unknown. */
export const formatPricePerPerson = ({ averagePrice, priceSymbol = '' }: Pick<RestaurantSummary, 'averagePrice' | 'priceSymbol'>) =>
  averagePrice ? money(averagePrice, { sign: priceSymbol }, { short: true }) || `\u2066${priceSymbol}${averagePrice}\u2069` : ''
