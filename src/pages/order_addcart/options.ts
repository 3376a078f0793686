import type { CartLine } from '@/api/cart'
import { formatOptionNames } from '@/components/shop/variants'
import { t } from '@/locale/translator'
import { isolateBidi } from '@/utils/text/words'

/** The chosen options, named as such; nothing where there are none. They may run the other way than their name. */
export const optionsOf = ({ suk }: CartLine) => (suk ? `${t('cart.properties').trim()} ${isolateBidi(formatOptionNames(suk))}` : undefined)
