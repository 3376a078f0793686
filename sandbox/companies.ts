/*
 * Builds the sample companies from a text table when the module loads and shapes them for the app.
 * Each block of three lines becomes one Company, and lookup tables expand its short category and
 * market keys. The contact is matched by name with correspondents.ts, so that a company and its
 * conversation share one uid and picture. Names stay in all languages inside Company;
 * toOwnerFields and toMerchant pick the requested language at each call.
 */
import type { Merchant } from '../src/api/merchant'
import type { CertLevel } from '../src/api/trade'
import { correspondents } from './correspondents'
import { getDrawingUrl } from './drawings'
import { translate, parseTranslations, type TranslatedText } from './texts'

/** A company that buys or sells, with its contact person. */
export interface Company {
  /**
   * 301 plus the position in the table: the 25 blocks get 301 to 325. Reordering or inserting
   * blocks changes the ids.
   */
  id: number
  /**
   * Also the stem of site, from which toMerchant derives the email, website and WeChat names, so
   * changing it changes all of them.
   */
  code: string
  country: string
  /** A buyer type, or "PERSONAL". */
  kind: string
  /**
   * Second word of the kind column, or empty if there is none. It is a plain string here; the
   * exported functions cast it to CertLevel, so the compiler does not check the values in the
   * table.
   */
  certLevel: string
  /**
   * Address of a drawing, or empty. toOwnerFields falls back to the contact's avatar when it is
   * empty.
   */
  logo: string
  name: TranslatedText
  description: TranslatedText
  categories: string[]
  markets: string[]
  /**
   * The uid is the correspondent's if the person has a conversation, otherwise 401 plus the
   * company's position. The lang also decides in toMerchant whether the profile shows a WeChat
   * name ("zh") or the phone number for WhatsApp.
   */
  contact: { uid: number; name: string; title: TranslatedText; avatar: string; lang: string }
  phone: string
  /**
   * Domain without a prefix. It must end in ".example", because toMerchant replaces that ending to
   * form the WeChat name: "kairui.example" becomes "kairui_trade".
   */
  site: string
}

/**
 * The keys are the role words that the pattern in parseCompany accepts. A new role must be added
 * in both places: without the pattern the row fails to parse, and without an entry here the title
 * is undefined.
 */
const TITLES: Record<string, TranslatedText> = {
  owner: parseTranslations('Owner | المالك | 业主'),
  buyer: parseTranslations('Senior Buyer | مدير المشتريات | 采购经理'),
  sales: parseTranslations('Export Manager | مدير التصدير | 出口经理'),
  founder: parseTranslations('Founder | المؤسس | 创始人'),
}
/**
 * Short keys for the categories column. They keep the rows narrow; only the long values get into a
 * Company.
 */
const CATEGORIES: Record<string, string> = {
  food: 'food_and_beverage',
  meat: 'meat_and_seafood',
  dairy: 'dairy_and_eggs',
  grain: 'seasonings_and_grains',
  wear: 'clothing_and_shoes',
  home: 'home_goods',
  care: 'cosmetics_and_skincare',
  gift: 'gifts_and_crafts',
  hotel: 'tourism_and_hotels',
  other: 'others',
}
/**
 * Short keys for the markets column, which are not country codes: "na" is North Africa, "sa" is
 * South Asia, and North America is "us". "all" becomes "others".
 */
const MARKETS: Record<string, string> = {
  sea: 'southeast_asia',
  sa: 'south_asia',
  me: 'middle_east',
  na: 'north_africa',
  eu: 'europe',
  la: 'latin_america',
  us: 'north_america',
  all: 'others',
}

/**
 * code | country | kind, certification | logo | categories, markets | contact: a name in correspondents.ts, or a new
 * person with a picture | phone followed by a line with the name and one with the description
 */
const rows = `
alnoor | AE | DISTRIBUTOR COMPANY_PREMIUM | wheat | food grain, me na | Omar Haddad buyer man-beard-medium ar | +971 4 555 0142
Al Noor Foods Trading | شركة النور لتجارة الأغذية | 努尔食品贸易公司
Rice, pulses and oils for 240 shops between Dubai and Salalah. | أرز وبقوليات وزيوت لنحو 240 متجرًا بين دبي وصلالة. | 为迪拜至塞拉莱的 240 家商店供应大米、豆类和食用油。
rahmah | MY | PERSONAL PERSONAL_VERIFIED | | food, sea | Rahmah Ismail owner woman-with-headscarf-medium ms | +60 3 5550 1187
Rahmah Home Bakery | مخبز رحمة المنزلي | 拉赫玛家庭烘焙
Cakes for neighbours, weddings and one very patient husband. | كعك للجيران والأعراس ولزوج صبور جدًا. | 为邻里、婚礼和一位很有耐心的丈夫烤蛋糕。
crescent | TR | BRAND COMPANY_UNVERIFIED | leaf | care, eu me | Elif Yılmaz owner | +90 232 555 0164
Green Crescent Cosmetics | الهلال الأخضر لمستحضرات التجميل | 绿月化妆品
Soaps and oils from Izmir, without animal fat and alcohol. | صابون وزيوت من إزمير، بلا دهون حيوانية ولا كحول. | 产自伊兹密尔的香皂与精油，不含动物脂肪和酒精。
oasis | AE | MANUFACTURER COMPANY_PREMIUM | tree-palm | food gift, me eu sea | Yusuf Mansoor sales | +971 3 555 0119
Oasis Dates | تمور الواحة | 绿洲椰枣
Six thousand palms in Al Ain, packed on the day of the harvest. | ستة آلاف نخلة في العين، ويُعبّأ التمر يوم قطافه. | 艾因六千棵椰枣树，采收当日装箱。
noodles | CN | MANUFACTURER COMPANY_VERIFIED | soup | food, sea me | 马国强 sales | +86 931 555 0133
Ma’s Lanzhou Noodles | نودلز لانتشو من عائلة ما | 马记兰州面业
Hand-pulled noodles, dried and packed in Lanzhou since 1986. | نودلز مشدودة باليد، تُجفف وتُعبّأ في لانتشو منذ 1986. | 始于 1986 年的兰州手工拉面，晾干包装。
wolfberry | CN | MANUFACTURER COMPANY_VERIFIED | cherry | food, eu us me | 李秀英 sales | +86 951 555 0171
Red Valley Berries | توت الوادي الأحمر | 红谷枸杞
Sun-dried wolfberries and raisins from Ningxia. | توت ذئبي وزبيب مجففان تحت شمس نينغشيا. | 宁夏自然晒干的枸杞与葡萄干。
kairui | CN | MANUFACTURER COMPANY_PREMIUM | cog | other, all sea me | 王磊 sales man-light zh | +86 577 555 0126
Kairui Packing Machines | كايروي لآلات التعبئة | 凯锐包装机械
Machines that fill, seal and count, with an engineer on the telephone. | آلات تعبئ وتغلق وتعدّ، ومهندس على الهاتف. | 灌装、封口、计数设备，工程师电话支持。
hualin | CN | MANUFACTURER COMPANY_VERIFIED | package | other home, all eu | 陈静 sales woman-light zh | +86 755 555 0190
Hualin Packaging | هوالين للتغليف | 华林包装
Cartons, pouches and cups, printed from one thousand pieces. | كراتين وأكياس وأكواب مطبوعة ابتداءً من ألف قطعة. | 纸箱、包装袋和纸杯，一千件起印。
noor | MY | WHOLESALER COMPANY_VERIFIED | store | food, sea | Farid Osman buyer man-medium ms | +60 3 5550 1102
Noor Foods Sdn Bhd | نور للأغذية | 努尔食品有限公司
We supply 90 halal canteens in the Klang Valley. | نزوّد 90 مطعمًا حلالًا في وادي كلانج. | 为巴生谷 90 家清真食堂供货。
aisyah | MY | BRAND COMPANY_UNVERIFIED | cookie | food, sea | Aisyah Tan founder | +60 4 555 0138
Aisyah’s Kitchen | مطبخ عائشة | 艾莎厨房
Kaya, sambal and biscuits after my grandmother’s recipes. | كايا وسامبال وبسكويت بوصفات جدتي. | 按外婆配方制作的咖椰酱、参巴酱和饼干。
jerash | JO | MANUFACTURER COMPANY_VERIFIED | droplets | food grain, me eu | Karim Haddad sales | +962 2 555 0155
Jerash Olive Press | معصرة جرش | 杰拉什橄榄油坊
Cold-pressed oil from trees that the Romans may have planted. | زيت معصور على البارد من أشجار ربما غرسها الرومان. | 或许由罗马人栽下的老树，冷榨橄榄油。
bennett | GB | RETAILER COMPANY_VERIFIED | shopping-basket | food grain, eu | Sarah Bennett buyer | +44 113 555 0148
Bennett & Daughters | بينيت وبناتها | 贝内特母女商店
Three shops in Leeds where people ask what they are eating. | ثلاثة متاجر في ليدز يسأل زبائنها عمّا يأكلون. | 利兹的三家商店，顾客总爱问清食材。
gayo | ID | MANUFACTURER COMPANY_VERIFIED | coffee | food, eu us sea | Budi Santoso sales | +62 643 555 0127
Gayo Highland Coffee | بن مرتفعات غايو | 加幼高地咖啡
Arabica from 300 family farms in Aceh. | أرابيكا من 300 مزرعة عائلية في آتشيه. | 来自亚齐 300 户农家的阿拉比卡咖啡。
tifaouine | MA | MANUFACTURER COMPANY_PREMIUM | flower-2 | care food, eu us | Fatima Zahra Alaoui founder | +212 524 555 016
Tifaouine Cooperative | تعاونية تيفاوين | 蒂法温合作社
Sixty women press argan oil in Essaouira. | ستون امرأة يعصرن زيت الأركان في الصويرة. | 索维拉六十位妇女压榨阿甘油。
qureshi | PK | MANUFACTURER COMPANY_PREMIUM | sprout | grain, me eu | Imran Qureshi sales | +92 42 555 0173
Qureshi Rice Mills | مطاحن أرز قريشي | 库雷希米厂
Basmati, aged for a year before it leaves Lahore. | بسمتي يُعتّق عامًا قبل أن يغادر لاهور. | 陈化一年才离开拉合尔的巴斯马蒂米。
rangpur | BD | MANUFACTURER COMPANY_VERIFIED | scissors | wear home, me eu | Nasrin Akter founder | +880 521 555 014
Rangpur Weavers | نسّاجات رانغبور | 朗布尔织造
Prayer rugs and scarves from forty looms. | سجادات صلاة وأوشحة من أربعين نولًا. | 四十台织机织出礼拜毯与头巾。
weber | DE | MANUFACTURER COMPANY_PREMIUM | factory | other food, all eu | Thomas Weber sales | +49 711 555 0182
Weber Food Machines | فيبر لآلات الأغذية | 韦伯食品机械
Ovens and mixers for bakeries, repaired for as long as they live. | أفران وعجانات للمخابز، نصلحها ما دامت تعمل. | 面包房用烤箱与和面机，终身维修。
souza | BR | MANUFACTURER COMPANY_VERIFIED | drumstick | meat, me sea | Ana Souza sales | +55 41 5550 1160
Souza Halal Poultry | سوزا للدواجن الحلال | 苏扎清真禽肉
Hand-slaughtered chicken, frozen within four hours. | دجاج مذبوح باليد يُجمّد خلال أربع ساعات. | 手工屠宰，四小时内冷冻的鸡肉。
kannauj | IN | MANUFACTURER COMPANY_VERIFIED | gem | care gift, me eu | Rohan Khan founder | +91 5694 555 019
Kannauj Attars | عطور كاناوج | 卡瑙季香油
Flower oils without alcohol, distilled in copper. | زيوت أزهار بلا كحول، مقطّرة في النحاس. | 铜锅蒸馏、不含酒精的花卉精油。
zainab | NG | BRAND NONE | sun | care, eu us | Zainab Bello founder | +234 64 555 012
Zainab Shea | زينب للشيا | 扎伊纳布乳木果
Shea butter from Kano, in jars and by the barrel. | زبدة الشيا من كانو، في عبوات وبراميل. | 卡诺乳木果油，罐装与桶装。
farouk | NG | WHOLESALER NONE | ship | food home, na all | Umar Farouk buyer | +234 1 555 0136
Farouk Imports | فاروق للاستيراد | 法鲁克进口
If it fits into a container, we have a customer for it. | ما تتسع له الحاوية له عندنا زبون. | 装得进集装箱的，我们就有客户。
kaya | TR | MANUFACTURER COMPANY_VERIFIED | nut | food, eu me | Mehmet Kaya sales | +90 454 555 0151
Kaya Hazelnuts | بندق كايا | 卡亚榛子
Hazelnuts and spreads from the Black Sea coast. | بندق ومعجناته من ساحل البحر الأسود. | 黑海沿岸的榛子与榛子酱。
diyafa | SA | CHAIN_STORE COMPANY_PREMIUM | hotel | hotel food, me | Huda Al Otaibi buyer woman-with-headscarf-light ar | +966 12 555 0108
Dar Al Diyafa Hotels | فنادق دار الضيافة | 迪亚法酒店
Eleven hotels for pilgrims in Makkah and Madinah. | أحد عشر فندقًا للحجاج في مكة والمدينة. | 麦加与麦地那的十一家朝觐酒店。
tayba | SA | CHAIN_STORE GOLD | apple | food dairy, me | Saleh Al Harbi buyer man-beard-light ar | +966 14 555 0177
Tayba Markets | أسواق طيبة | 泰巴超市
Forty neighbourhood markets that open before dawn in Ramadan. | أربعون سوقًا في الأحياء تفتح قبل الفجر في رمضان. | 四十家社区超市，斋月黎明前开门。
yasmin | GB | PERSONAL | | food, eu | Yasmin Ali owner | +44 20 5550 1199
| |
| |`

/**
 * Expands keys separated by single spaces and keeps their order: "food grain" gives
 * food_and_beverage and seasonings_and_grains. The trim is needed because the markets part still
 * starts with the space after the comma. The "!" only satisfies the compiler: a misspelt key, an
 * empty list or a double space puts undefined into the result.
 */
const lookUpAll = (keys: string, table: Record<string, string>) =>
  keys
    .trim()
    .split(' ')
    .map(key => table[key]!)

/**
 * Turns one block of three lines into a Company; index is the block's position and provides the
 * ids. The head line is taken apart in stages: first at the bars, then the kind at its space, the
 * fields at the comma and the person by a pattern.
 */
function parseCompany([head = '', name = '', about = '']: string[], index: number): Company {
  // Splitting at the bare bar and trimming afterwards keeps an empty column in its place.
  // Splitting at a bar with its spaces would not find both bars around an empty logo, and the
  // columns after it would move up by one.
  const [code = '', country = '', kind = '', logo, fields = '', person = '', phone = ''] = head
    .split('|')
    .map(part => part.trim())
  const [orgType = '', certLevel = ''] = kind.split(' ')
  // Categories stand before the comma and markets after it, so "food gift, me eu sea" gives two
  // categories and three markets.
  const [categories = '', markets = ''] = fields.split(',')
  // The name may contain spaces, so it runs up to the role word. Picture and language are optional
  // but come as a pair: with only one of them the pattern does not match, and destructuring null
  // throws while the module loads. Without the pair, picture is undefined and lang is "en". In the
  // first row, "buyer man-beard-medium ar" gives role, picture and language.
  const [, contactName = '', title = '', picture, lang = 'en'] =
    /^(.+?) (owner|buyer|sales|founder)(?: (\S+) (\S+))?$/.exec(person)!
  // The names must be spelt exactly alike in both tables, including accents. A mismatch causes no
  // error: the person just gets a separate uid and has no link to the conversation.
  const correspondent = correspondents.find(({ nickname }) => nickname === contactName)
  // A correspondent's data wins over the picture and language in the row. Since "??" replaces only
  // null and undefined, a correspondent without a picture keeps the empty avatar.
  return {
    id: 301 + index,
    code,
    country,
    kind: orgType,
    certLevel,
    logo: logo ? getDrawingUrl(`logos/${logo}`) : '',
    name: parseTranslations(name),
    description: parseTranslations(about),
    categories: lookUpAll(categories, CATEGORIES),
    markets: lookUpAll(markets, MARKETS),
    contact: {
      uid: correspondent?.uid ?? 401 + index,
      name: contactName,
      title: TITLES[title]!,
      avatar: correspondent?.avatar ?? (picture ? `/pictures/person/${picture}.jpg` : ''),
      lang: correspondent?.lang ?? lang,
    },
    phone,
    site: `${code}.example`,
  }
}

/**
 * The number of lines must be a multiple of three, since one line too many or too few shifts all
 * blocks after it. A company without texts therefore still needs its two lines, and their bars
 * keep trim() from removing them at the end of the table.
 */
const lines = rows.trim().split('\n')
export const companies = Array.from({ length: lines.length / 3 }, (_, index) =>
  parseCompany(lines.slice(index * 3, index * 3 + 3), index),
)

/** Returns the contact person with this id. */
export const findContact = (uid: number) => companies.find(({ contact }) => contact.uid === uid)?.contact

/** Returns the owner fields of a request or product. */
export const toOwnerFields = ({ id, name, logo, contact, certLevel }: Company, language: string) => ({
  companyId: id,
  companyName: translate(name, language),
  companyLogo: logo,
  userId: contact.uid,
  avatar: logo || contact.avatar,
  contactName: contact.name,
  contactTitle: translate(contact.title, language),
  certLevel: certLevel as CertLevel,
})

/** Returns a company's public profile. */
export const toMerchant = (
  { name, description: about, logo, kind, certLevel, categories, markets, phone, site, contact }: Company,
  language: string,
): Merchant => ({
  brandLogo: logo,
  nameTrans: translate(name, language),
  descriptionTrans: translate(about, language),
  orgType: kind,
  certLevel: certLevel as CertLevel,
  mainCategory: categories,
  targetMarkets: markets,
  phone,
  email: `hello@${site}`,
  website: `www.${site}`,
  ...(contact.lang === 'zh' ? { wechat: site.replace('.example', '_trade') } : { whatsapp: phone }),
})
