import { t } from '@/locale/translator'
import { CURRENCY_SYMBOLS } from './currencySymbols'

/** A currency that users can select. */
export interface Currency {
  currencyName: string
  code: string
  symbol: string
  flagUrl: string
  /** Only `formatPrice` uses it. */
  locale: string
}

export const CURRENCY_LIST: readonly Currency[] = [
  ['US Dollar', 'USD', 'en-US'],
  ['Euro', 'EUR', 'de-DE'],
  ['Chinese Yuan', 'CNY', 'zh-CN'],
  ['Japanese Yen', 'JPY', 'ja-JP'],
  ['British Pound', 'GBP', 'en-GB'],
  ['Saudi Riyal', 'SAR', 'ar-SA'],
  ['UAE Dirham', 'AED', 'ar-AE'],
  ['Swiss Franc', 'CHF', 'de-CH'],
  ['Canadian Dollar', 'CAD', 'en-CA'],
  ['Australian Dollar', 'AUD', 'en-AU'],
  ['Singapore Dollar', 'SGD', 'en-SG'],
  ['Hong Kong Dollar', 'HKD', 'zh-HK'],
  ['Indian Rupee', 'INR', 'en-IN'],
  ['Russian Ruble', 'RUB', 'ru-RU'],
  ['Brazilian Real', 'BRL', 'pt-BR'],
  ['South African Rand', 'ZAR', 'en-ZA'],
  ['Turkish Lira', 'TRY', 'tr-TR'],
  ['Egyptian Pound', 'EGP', 'ar-EG'],
  ['Pakistani Rupee', 'PKR', 'ur-PK'],
  ['Bangladeshi Taka', 'BDT', 'bn-BD'],
  ['Indonesian Rupiah', 'IDR', 'id-ID'],
  ['Malaysian Ringgit', 'MYR', 'ms-MY'],
  ['Thai Baht', 'THB', 'th-TH'],
  ['Vietnamese Dong', 'VND', 'vi-VN'],
  ['Philippine Peso', 'PHP', 'fil-PH'],
  ['Mexican Peso', 'MXN', 'es-MX'],
  ['Chilean Peso', 'CLP', 'es-CL'],
  ['Colombian Peso', 'COP', 'es-CO'],
  ['New Zealand Dollar', 'NZD', 'en-NZ'],
  ['Norwegian Krone', 'NOK', 'no-NO'],
  ['Swedish Krona', 'SEK', 'sv-SE'],
  ['Danish Krone', 'DKK', 'da-DK'],
  ['Polish Zloty', 'PLN', 'pl-PL'],
  ['Hungarian Forint', 'HUF', 'hu-HU'],
  ['Czech Koruna', 'CZK', 'cs-CZ'],
  ['Israeli Shekel', 'ILS', 'he-IL'],
  ['Kuwaiti Dinar', 'KWD', 'ar-KW'],
  ['Qatari Riyal', 'QAR', 'ar-QA'],
  ['Bahraini Dinar', 'BHD', 'ar-BH'],
  ['Omani Rial', 'OMR', 'ar-OM'],
  ['Jordanian Dinar', 'JOD', 'ar-JO'],
  ['Moroccan Dirham', 'MAD', 'ar-MA'],
  ['Nigerian Naira', 'NGN', 'en-NG'],
  ['Kenyan Shilling', 'KES', 'sw-KE'],
  ['Ethiopian Birr', 'ETB', 'am-ET'],
  ['Ghanaian Cedi', 'GHS', 'en-GH'],
  ['Tanzanian Shilling', 'TZS', 'sw-TZ'],
  ['Ugandan Shilling', 'UGX', 'en-UG'],
].map(([currencyName, code, locale]) => ({
  currencyName: currencyName!,
  code: code!,
  symbol: CURRENCY_SYMBOLS[code!]!,
  // the first two letters of a currency code are its country code
  flagUrl: `/static/flags/${code!.slice(0, 2).toLowerCase()}.png`,
  locale: locale!,
}))

const [US_DOLLAR] = CURRENCY_LIST as [Currency]

export const loadCurrencyList = async () => CURRENCY_LIST

/** Returns the currency with this code, or US dollars if there is none. */
export const getCurrencyByCode = (code?: string | null) =>
  CURRENCY_LIST.find(row => row.code === (code || 'USD').toUpperCase()) ?? US_DOLLAR

/** Currencies whose symbol follows the amount. */
const SYMBOL_AFTER = new Set(
  'SAR AED EGP PKR BDT IDR MYR NOK SEK DKK PLN HUF CZK ILS KWD QAR BHD OMR JOD MAD NGN KES ETB GHS TZS UGX'.split(' '),
)

export interface PriceOptions {
  /** Shown when there is no price to format. */
  fallback?: string
  /** If false, formats all currencies alike, with a comma for thousands and a decimal point. */
  useIntl?: boolean
  minDecimals?: number
  maxDecimals?: number
  currencyDisplay?: Intl.NumberFormatOptions['currencyDisplay']
  /** Removes trailing zeros of the fraction; only if `useIntl` is false. */
  trimZeros?: boolean
}

const isNumber = (amount: unknown): amount is number => typeof amount === 'number' && !Number.isNaN(amount)

function formatPlainNumber(amount: number, { minDecimals = 0, maxDecimals = 2, trimZeros }: PriceOptions) {
  const text = amount.toLocaleString('en-US', {
    minimumFractionDigits: minDecimals,
    maximumFractionDigits: maxDecimals,
  })
  return trimZeros && maxDecimals > 0 ? text.replace(/\.0+$|(\.\d*[1-9])0+$/, '$1') : text
}

/** Formats an amount in the currency's own locale. Never throws. Not used by the app, which uses `formatMoney`. */
export function formatPrice(amount: number, code: string, options: PriceOptions = {}) {
  const { fallback, useIntl, minDecimals = 0, maxDecimals = 2, currencyDisplay = 'symbol' } = options
  if (!isNumber(amount)) {
    console.warn('[Price] Not a number:', amount)
    return fallback || t('commons.priceUnknown')
  }
  if (!code || typeof code !== 'string') {
    console.warn('[Price] No currency, US dollars taken:', code)
    code = 'USD'
  }
  const { symbol, locale } = getCurrencyByCode(code)
  try {
    if (useIntl === false) {
      const number = formatPlainNumber(amount, options)
      return SYMBOL_AFTER.has(code) ? `${number} ${symbol}` : symbol + number
    }
    try {
      return amount.toLocaleString(locale, {
        style: 'currency',
        currency: code,
        minimumFractionDigits: minDecimals,
        maximumFractionDigits: maxDecimals,
        currencyDisplay,
      })
    } catch (error) {
      console.warn('[Price] Not a currency:', code, error)
      return symbol + formatPlainNumber(amount, options)
    }
  } catch (error) {
    console.warn('[Price] Cannot be formatted:', amount, options, error)
    return fallback || String(amount)
  }
}

/** Returns the symbol followed by the unformatted amount. Not used by the app. */
export const formatPriceSimple = (amount: number, code?: string) =>
  isNumber(amount) ? getCurrencyByCode(code).symbol + amount : t('commons.priceUnknown')
