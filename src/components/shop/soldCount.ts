import type { ProductRow } from '@/api/product'
import { t } from '@/locale/translator'
import { formatNumber } from '@/utils/text/numbers'

/** Returns a text such as "Sold 1,200 boxes". The spaces are added here, because the translated texts have none. */
export const formatSoldCount = ({ sales = 0, ficti = 0, unitName = '' }: ProductRow) =>
  t('goodList.sold', { sales: ` ${formatNumber(sales + ficti)}`, unitName: ` ${unitName}` })

/** Formats a quantity with its unit, such as "1,200 boxes". */
export const formatQuantity = (count = 0, unitName = '') => `${formatNumber(Math.trunc(count))} ${unitName}`
