import type { CartLine } from '@/api/cart'
import { formatOptionNames } from '@/components/shop/variants'
import { t } from '@/locale/translator'
import { isolateBidi } from '@/utils/text/words'

/** The label and the selected options; undefined without options. Isolated, as their text direction may differ from the label's. */
export const optionsOf = ({ suk }: CartLine) => (suk ? `${t('cart.properties').trim()} ${isolateBidi(formatOptionNames(suk))}` : undefined)
