import type { RestaurantSummary } from '@/api/restaurant'
import { formatMoney } from '@/utils/text/money'

/** Formats what a person pays on average, which may be a range ("50-80"). Returns an empty text if it is unknown. */
export const formatPricePerPerson = ({
  averagePrice,
  priceSymbol = '',
}: Pick<RestaurantSummary, 'averagePrice' | 'priceSymbol'>) =>
  averagePrice
    ? formatMoney(averagePrice, { sign: priceSymbol }, { short: true }) || `\u2066${priceSymbol}${averagePrice}\u2069`
    : ''
