export interface MailProvider {
  /** The domain with its "@". */
  value: string
  label: string
}

/** Public mail providers, the most common ones first. */
const MAIL_PROVIDERS: readonly MailProvider[] = [
  { value: '@gmail.com', label: 'Gmail' },
  { value: '@outlook.com', label: 'Outlook' },
  { value: '@yahoo.com', label: 'Yahoo Mail' },
  { value: '@hotmail.com', label: 'Hotmail' },
  { value: '@icloud.com', label: 'iCloud Mail' },
  { value: '@live.com', label: 'Microsoft Live' },
  { value: '@aol.com', label: 'AOL Mail' },
  { value: '@proton.me', label: 'Proton Mail' },
  { value: '@qq.com', label: 'QQ Mail' },
  { value: '@163.com', label: 'NetEase 163' },
  { value: '@126.com', label: 'NetEase 126' },
  { value: '@sina.com', label: 'Sina Mail' },
  { value: '@sohu.com', label: 'Sohu Mail' },
  { value: '@139.com', label: '139 Mail' },
  { value: '@naver.com', label: 'Naver' },
  { value: '@daum.net', label: 'Daum' },
  { value: '@mail.ru', label: 'Mail.ru' },
  { value: '@yandex.ru', label: 'Yandex' },
  { value: '@zoho.com', label: 'Zoho Mail' },
  { value: '@tutanota.com', label: 'Tuta' },
]

/** Common misspellings of provider names. */
const TYPOS: readonly (readonly [domain: string, misspellings: readonly string[]])[] = [
  ['@gmail.com', ['gmai', 'gmal', 'gmial', 'gmaill']],
  ['@yahoo.com', ['yaho', 'yhoo', 'yahooo']],
  ['@outlook.com', ['outloo', 'outlok', 'outlokk']],
  ['@icloud.com', ['iclou', 'iclud']],
  ['@hotmail.com', ['hotmai', 'hotmial']],
  ['@qq.com', ['qqq', 'qq.com']],
  ['@163.com', ['136', '1633']],
  ['@126.com', ['126.com', '126com']],
]

const MAX_SUGGESTIONS = 5

const isComplete = (address: string) => MAIL_PROVIDERS.some(({ value }) => address.toLowerCase().endsWith(value))

/**
 * Whether a domain has been typed in full, with an ending such as ".com". Then fewer providers match: see
 * `isDomainMatch`.
 */
const hasEnding = (part: string) => /\.[a-z]{2,}$/.test(part)

function findCorrection(part: string) {
  const misspellings = TYPOS.flatMap(([domain, all]) => all.map(misspelling => [misspelling, domain] as const))
  const name = part.split('.')[0]
  return (misspellings.find(([misspelling]) => misspelling === part || misspelling === name) ??
    misspellings.find(([misspelling]) => !hasEnding(part) && part.includes(misspelling)))?.[1]
}

const isDomainMatch = ({ value }: MailProvider, part: string) =>
  hasEnding(part) ? value.startsWith(`@${part}`) : value.slice(1).includes(part)

/**
 * Returns the providers that match the text after the last "@", by domain, name, first letter or common misspelling.
 */
export function suggestProviders(address: string): readonly MailProvider[] {
  const at = address.lastIndexOf('@')
  if (at < 0 || isComplete(address)) return []
  const part = address
    .slice(at + 1)
    .trim()
    .toLowerCase()
  const corrected = part && findCorrection(part)
  const isNamed = ({ value, label }: MailProvider) =>
    value[1] === part[0] || (part.length > 1 && label.toLowerCase().includes(part))
  return MAIL_PROVIDERS.filter(
    provider =>
      provider.value === corrected || isDomainMatch(provider, part) || (!hasEnding(part) && isNamed(provider)),
  ).slice(0, MAX_SUGGESTIONS)
}

/** The providers suggested on the registration screen, which makes suggestions even before "@" is typed. */
const REGISTRATION_PROVIDERS = [...MAIL_PROVIDERS.slice(0, 4), ...MAIL_PROVIDERS.slice(8, 14)]

export function suggestProvidersForRegistration(account: string): readonly MailProvider[] {
  const [name, part, ...more] = account.split('@')
  if (account.length <= 3 || !name || more.length || isComplete(account)) return []
  return REGISTRATION_PROVIDERS.filter(provider => isDomainMatch(provider, (part ?? '').toLowerCase())).slice(
    0,
    MAX_SUGGESTIONS,
  )
}
