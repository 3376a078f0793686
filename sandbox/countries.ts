/*
 * Parses a compact table into country and calling codes and builds sorted country records from it,
 * named in the requested language and in a local one. detectCountry reads a request's position and
 * language header; its result can be passed to getCountries as `first`.
 */
import { iso1A2Code } from '@rapideditor/country-coder'
import type { CountryRecord } from '../src/api/country'
import type { Call } from './protocol'

/** Country codes with their calling codes. */
const CODES = `
  AD376 AE971 AF93 AG1268 AL355 AM374 AO244 AR54 AT43 AU61 AZ994 BA387 BB1246 BD880 BE32 BF226 BG359 BH973 BI257 BJ229 BN673 BO591 BR55 BS1242
  BT975 BW267 BY375 BZ501 CA1 CD243 CF236 CG242 CH41 CI225 CL56 CM237 CN86 CO57 CR506 CU53 CV238 CY357 CZ420 DE49 DJ253 DK45 DM1767 DO1809 DZ213
  EC593 EE372 EG20 ER291 ES34 ET251 FI358 FJ679 FM691 FR33 GA241 GB44 GD1473 GE995 GH233 GM220 GN224 GQ240 GR30 GT502 GW245 GY592 HK852 HN504
  HR385 HT509 HU36 ID62 IE353 IL972 IN91 IQ964 IR98 IS354 IT39 JM1876 JO962 JP81 KE254 KG996 KH855 KI686 KM269 KN1869 KP850 KR82 KW965 KZ7 LA856
  LB961 LC1758 LI423 LK94 LR231 LS266 LT370 LU352 LV371 LY218 MA212 MC377 MD373 ME382 MG261 MH692 MK389 ML223 MM95 MN976 MO853 MR222 MT356 MU230
  MV960 MW265 MX52 MY60 MZ258 NA264 NE227 NG234 NI505 NL31 NO47 NP977 NR674 NZ64 OM968 PA507 PE51 PG675 PH63 PK92 PL48 PR1787 PS970 PT351 PW680
  PY595 QA974 RO40 RS381 RU7 RW250 SA966 SB677 SC248 SD249 SE46 SG65 SI386 SK421 SL232 SM378 SN221 SO252 SR597 SS211 ST239 SV503 SY963 SZ268
  TD235 TG228 TH66 TJ992 TL670 TM993 TN216 TO676 TR90 TT1868 TV688 TW886 TZ255 UA380 UG256 US1 UY598 UZ998 VA39 VC1784 VE58 VN84 VU678 WS685
  XK383 YE967 ZA27 ZM260 ZW263`
  .trim()
  .split(/\s+/)
  .map(entry => ({ countryCode: entry.slice(0, 2), phoneCode: entry.slice(2) }))

/** Countries that are displayed with their short names. */
const WITH_SHORT_NAME = ['HK', 'MM', 'MO', 'PS']

function createNameFormatter(language: string) {
  const [long, short] = (['long', 'short'] as const).map(
    style => new Intl.DisplayNames([language], { type: 'region', style }),
  )
  return (code: string) => (WITH_SHORT_NAME.includes(code) ? short! : long!).of(code) ?? code
}

/**
 * Filled on demand and never cleared, since a local name depends on the country code alone, not on
 * the requested language.
 */
const localNames = new Map<string, string>()

/** Returns a country's name in its most widely spoken language. */
function getLocalName(code: string) {
  // For DE, `und-DE` maximizes to `de-Latn-DE`, so the name is formatted in `de`: Deutschland.
  if (!localNames.has(code))
    localNames.set(code, createNameFormatter(new Intl.Locale(`und-${code}`).maximize().language)(code))
  return localNames.get(code)
}

/** Returns the user's country by the phone's position, otherwise by its language. */
export function detectCountry({ query, headers }: Pick<Call, 'query' | 'headers'>) {
  // Takes the first tag and ignores the q weights: `ar-AE,ar;q=0.9` gives `ar-AE`. A missing
  // header or `*` gives undefined.
  const phoneLanguage = headers.get('Accept-Language')?.match(/^[a-z]+(-\w+)*/i)?.[0]
  // Empty strings count as no position, but the text '0' is truthy, so 0, 0 is looked up.
  const hasPosition = query.longitude && query.latitude
  // Longitude comes first, as the library expects. At sea the lookup finds no country and the
  // language decides: `de` maximizes to `de-Latn-DE`, hence DE.
  return (
    (hasPosition && iso1A2Code([Number(query.longitude), Number(query.latitude)])) ||
    (phoneLanguage && new Intl.Locale(phoneLanguage).maximize().region)
  )
}

/** Returns all countries with their names in one language, optionally with one of them first. */
export function getCountries(language: string, first?: string): CountryRecord[] {
  const name = createNameFormatter(language)
  const { compare } = new Intl.Collator(language)
  // The difference is -1 if a is `first`, 1 if b is, otherwise 0, so that the names decide.
  // Sorting the mapped copy leaves CODES untouched.
  return CODES.map(({ countryCode, phoneCode }) => ({
    countryName: name(countryCode),
    countryCode,
    countryLocalName: getLocalName(countryCode),
    phoneCode,
    flagUrl: `/static/flags/${countryCode.toLowerCase()}.png`,
  })).sort(
    (a, b) =>
      Number(b.countryCode === first) - Number(a.countryCode === first) || compare(a.countryName, b.countryName),
  )
}
