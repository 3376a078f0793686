import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'

const CERTIFICATE_NAMES: Record<string, TextKey> = {
  HALAL: 'productscan.cert.halal',
  HALAL_CERTIFIED: 'productscan.cert.halal',
  ISO22000: 'productscan.cert.iso22000',
  ORGANIC: 'productscan.cert.organic',
  KOSHER: 'productscan.cert.kosher',
  HACCP: 'productscan.cert.haccp',
  VEGETARIAN: 'productscan.cert.vegetarian',
  GLUTEN_FREE: 'productscan.cert.glutenFree',
}

/**
 * Returns the translated name for the code of a certificate. Long codes that start with "SC" are Chinese food
 * production licence numbers, which share one name. Other unknown codes are returned unchanged.
 */
export function getCertificateName(code: string) {
  if (!code) return t('productscan.unknownCert')
  if (Object.hasOwn(CERTIFICATE_NAMES, code)) return t(CERTIFICATE_NAMES[code]!)
  return code.startsWith('SC') && code.length > 10 ? t('productscan.certNumber') : code
}
