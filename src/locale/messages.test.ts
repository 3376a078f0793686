import { expect, test } from 'vitest'
import { LANGUAGES, type Language } from './translator'

const words = (text: string) => text.trim().split(/\s+/)

/** Groups of the shop, of its orders and of what only some languages explain: most languages show them in English. */
const SHOP = words(`
  cart goodsSearch goodsList poster productWindow orderConfirm aiOrderList goodsDetailsLogistics goodsDetailsStore usersOrderList
  orderDetails payment order orderPayStatus addressWindow couponListWindow couponWindow goodList loading activityBargain
  goodsBargainDetails usersGoodsReturn usersReturnList usersCommissionRank usersPromoterOrder usersPromoterList promotionGood
  sharingPackets evaluation usersPromoterRank usersSpreadCode usersPayment memberVip combination bargain seckill userMoney
  usersGetCoupon usersSpreadMoney usersSpreadUser usersAddress userAddressList userBill cashWithdrawal priceChange
  unit unit_plural orderDetail request bindPhone tradeLeads draft help scanGuide procurement`)
const shopBut = (translated: string) => SHOP.filter(group => !words(translated).includes(group))
const NETWORK = words('network errors maps reviewPrompt')

const IN_ENGLISH: Record<Exclude<Language, 'en'>, string[]> = {
  ar: words('draft help loading orderDetail procurement unit unit_plural'),
  ru: SHOP,
  de: SHOP,
  'zh-CN': [],
  'id-ID': words('aiOrderList draft help orderDetail procurement unit unit_plural'),
  'ur-PK': shopBut('payment order orderPayStatus aiOrderList priceChange request bindPhone'),
  'fr-FR': SHOP,
  'ms-MY': shopBut('orderDetails orderPayStatus aiOrderList usersOrderList scanGuide'),
  'fa-IR': [...SHOP, ...NETWORK],
  'pt-BR': SHOP,
  'bn-BD': SHOP,
  'hi-IN': SHOP,
  'tr-TR': [...SHOP, 'tripList', 'travelProductType'],
  'zh-Hant': [...SHOP, ...NETWORK],
}

/** Texts of those groups that every language has all the same: people meet them outside the shop. */
const EVERYWHERE = words(`
  request.httpError request.parseError request.timeout request.unknownError request.notLoggedIn help.noResults help.center
  bindPhone.success bindPhone.bindNow orderPayStatus.inviteFriends evaluation.shopAssistant network.permissionEssentialContent network.permissionEssentialTitle
  errors.backendError errors.backendVerificationFailed errors.checkNetwork errors.networkError errors.unknown
  errors.collectFailed errors.uncollectFailed maps.openAppPrompt orderConfirm.userCancelled orderPayStatus.unknownPayment scanGuide.validation.agreeRequired`)

type Table = Record<string, unknown>
const files = Object.entries(import.meta.glob<Table>('./messages/*/*.json', { eager: true, import: 'default' })).map(([path, table]) => {
  const [, , language, file] = path.split('/')
  return { language, file, table }
})
const entries = (language: string) =>
  files.filter(file => file.language === language).flatMap(({ file, table }) => Object.entries(table).map(([key, text]) => ({ key, text, file })))

const english = new Map(entries('en').map(entry => [entry.key, entry]))

/** What a translation keeps: the shape of lists, placeholders, line breaks, emoji that stand alone, and that there is a text at all. */
function skeleton(text: unknown): unknown {
  if (Array.isArray(text)) return text.map(skeleton)
  if (text && typeof text === 'object') return Object.fromEntries(Object.entries(text).map(([field, value]) => [field, field === 'icon' ? value : skeleton(value)]))
  const placeholders = [...new Set(Array.from(String(text).matchAll(/\{\{?(\w+)\}/g), found => found[1]))].sort()
  return `${placeholders.map(name => `{${name}}`).join('')}${'\\n'.repeat(String(text).split('\n').length - 1)}`
}
const isEmpty = (text: unknown) => typeof text === 'string' && !text.trim()

test('no text stands in two files of a language', () => {
  for (const language of LANGUAGES) {
    const keys = entries(language).map(({ key }) => key)
    expect(keys.filter((key, index) => keys.indexOf(key) !== index), language).toEqual([])
  }
})

test('every table holds what its language shows, in the shape of the English texts', () => {
  const faults: string[] = []
  const missing = new Map<string, string[]>()
  for (const [language, inEnglish] of Object.entries(IN_ENGLISH)) {
    const held = new Map(entries(language).map(entry => [entry.key, entry]))
    for (const [key, { text, file }] of held) {
      const source = english.get(key)
      const say = (what: string) => faults.push(`${language} ${key}: ${what}`)
      if (!source) say('no English text has this key')
      else if (source.file !== file) say(`belongs into ${source.file}`)
      else if (isEmpty(text) && !isEmpty(source.text)) say('is empty')
      else if (JSON.stringify(skeleton(text)) !== JSON.stringify(skeleton(source.text))) say(`${JSON.stringify(skeleton(text))} in place of ${JSON.stringify(skeleton(source.text))}`)
    }
    for (const key of english.keys()) {
      const due = EVERYWHERE.includes(key) || !inEnglish.includes(key.split('.')[0]!)
      if (due && !held.has(key)) missing.set(key, [...(missing.get(key) ?? []), language])
    }
  }
  const untranslated = [...missing].map(([key, languages]) => `${key}: not in ${languages.join(' ')}`)
  expect([...faults, ...untranslated]).toEqual([])
})
