import type { ProductRow } from '@/api/product'
import { t } from '@/locale/translator'
import { formatNumber } from '@/utils/text/numbers'

/** How often a product was sold, for people; the text has no blanks of its own. */
export const formatSoldCount = ({ sales = 0, ficti = 0, unitName = '' }: ProductRow) => t('goodList.sold', { sales: ` ${formatNumber(sales + ficti)}`, unitName: ` ${unitName}` })

/** So many of it, with their unit: "1,200 boxes". */
export const formatQuantity = (count = 0, unitName = '') => `${formatNumber(Math.trunc(count))} ${unitName}`
