import type { CartLine } from '@/api/cart'
import { formatOptionValues } from '@/components/shop/variants'
import { t } from '@/locale/translator'
import { isolateBidi } from '@/utils/text/words'

/** Returns for example "Options: Red · L", or undefined for a product without options. */
export const formatSelectedOptions = ({ suk }: CartLine) =>
  suk ? `${t('cart.properties').trim()} ${isolateBidi(formatOptionValues(suk))}` : undefined
