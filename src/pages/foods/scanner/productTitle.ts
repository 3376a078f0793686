import type { analyzePackage } from '@/api/foodScanner'
import { t } from '@/locale/translator'

type ProductNames = Pick<Awaited<ReturnType<typeof analyzePackage>>, 'original' | 'translated'>

/** Returns the product name as printed on the package, with its translation in brackets. */
export function productTitle({ original, translated }: ProductNames) {
  const [printedName, translatedName] = [original, translated].map(({ productName }) => productName?.trim())
  return printedName && translatedName
    ? `${printedName} (${translatedName})`
    : printedName || translatedName || t('scanner.foodPackaging')
}
