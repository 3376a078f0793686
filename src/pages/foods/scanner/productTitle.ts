import type { analyzePackage } from '@/api/foodScanner'
import { t } from '@/locale/translator'

type Names = Pick<Awaited<ReturnType<typeof analyzePackage>>, 'original' | 'translated'>

/** The name as printed, with its translation in brackets. */
export function productTitle({ original, translated }: Names) {
  const [printed, translation] = [original, translated].map(({ productName }) => productName?.trim())
  return printed && translation ? `${printed} (${translation})` : printed || translation || t('scanner.foodPackaging')
}
