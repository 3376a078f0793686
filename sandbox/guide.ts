/*
 * Keeps the articles and films of a travel guide and delivers them in two forms: as entries of a
 * mixed list and, for articles, as complete web pages. The text table is parsed once while the
 * module loads, and its rows refer to `places` for drawings, sights, restaurants and hotels.
 * `getGuideContents` builds the list, whose article links contain the id that `findArticle` looks
 * up and whose page `renderArticlePage` writes. Ids, dates and the films in between follow from
 * the position in the tables, so a new row in the middle shifts everything after it.
 */
import type { GuideContent } from '../src/api/content'
import { getDrawingUrl } from './drawings'
import { places } from './places'
import { translate, parseTranslations, type TranslatedText } from './texts'

/**
 * The articles of the travel guide: place | tags and special cases | title | summary
 * - a piece of advice; an article without any describes its place
 * "unframed" cannot be embedded in an iframe, "silent" never responds, "bare" has only the required fields.
 */
const rows = `
istanbul | city food hot original | Istanbul in three slow days | إسطنبول في ثلاثة أيام بين أذانين | 三天伊斯坦布尔，在两次宣礼之间 | Take the ferry before breakfast, keep the bazaar for the afternoon, and leave one evening free for nothing but tea on the Bosphorus. | اركب العبّارة قبل الفطور، واترك البازار لما بعد الظهر، ودع مساءً واحداً خالياً إلا من الشاي على البوسفور. | 早餐前先坐渡轮，下午再逛大巴扎，留一个晚上什么也不做，只在海峡边喝茶。
makkah | umrah tips hot | What to pack for Umrah | ماذا تحزم للعمرة وماذا تترك في البيت | 副朝该带什么，又该把什么留在家里 | Light shoes, a small bag and a copy of every paper: the list that our guides give to their own parents. | حذاء خفيف وحقيبة صغيرة ونسخة من كل ورقة: القائمة التي يعطيها مرشدونا لآبائهم. | 轻便的鞋、小包和每份证件的复印件：这是我们的向导给自己父母的清单。
- Two sets of ihram, washed once before you leave | إحراما اثنان يُغسلان مرة قبل السفر | 两套戒衣，出发前先洗一次
- Soap and cream without scent | صابون وكريم بلا عطر | 无香味的肥皂和护肤霜
- Sandals that you have already walked in for a day | صندل سبق أن مشيت به يوماً كاملاً | 已经穿着走过一整天的凉鞋
- A card with your hotel’s name in Arabic | بطاقة عليها اسم فندقك بالعربية | 写有酒店阿拉伯语名称的卡片
tokyo | food tips original | How to read a menu in Japan | كيف تقرأ قائمة الطعام في اليابان | 在日本怎样看懂菜单 | Mirin is wine, gelatin is rarely fish, and the kindest word at the table is a question. Ten signs that are worth knowing before the first bowl of ramen. | الميرين خمر، والجيلاتين نادراً ما يكون من السمك، وألطف كلمة على المائدة سؤال. عشر علامات تستحق أن تعرفها قبل أول طبق رامن. | 味醂是酒，明胶很少来自鱼，餐桌上最礼貌的话是一句提问。吃第一碗拉面前值得认识的十个字。
- 豚 is pork, 酒 is alcohol: look for these two first | 豚 لحم خنزير و酒 كحول: ابحث عنهما أولاً | 先找两个字：“豚”是猪肉，“酒”是酒精
- Soy sauce may be brewed with alcohol; halal shops bring their own | قد تُخمَّر صلصة الصويا بالكحول؛ المطاعم الحلال لها صلصتها | 酱油可能含酒精，清真店会用自己的
- Show the question in the app rather than saying it | أرِهم السؤال في التطبيق بدل أن تقوله | 与其开口，不如出示应用里的问题
langkawi | family nature | Islands with small children | الجزر مع الأطفال: الأبطأ يصل أبعد | 带幼儿玩海岛：慢一点，走更远 | One boat a day, shade at noon and a room near the water. | قارب واحد في اليوم وظل عند الظهر وغرفة قرب الماء. | 一天一趟船，中午找树荫，住在水边。
- Boats before ten, while the sea is still asleep | القوارب قبل العاشرة والبحر ما زال نائماً | 十点前坐船，海还没醒
- A long-sleeved swimsuit does more than any cream | ثوب سباحة بأكمام طويلة أنفع من أي كريم | 长袖泳衣胜过任何防晒霜
- Ask for the family prayer room: most beaches have one | اسأل عن مصلّى العائلات، فمعظم الشواطئ فيها واحد | 问问家庭祈祷室，多数海滩都有
dubai | tips prayer | Where to pray on the way | الصلاة في الطريق: المطارات والقطارات والرحلات الطويلة | 旅途中的礼拜：机场、火车与长途航班 | Where to look for a quiet corner, and how to keep the times when the sun travels with you. | أين تجد زاوية هادئة، وكيف تحفظ المواقيت والشمس تسافر معك. | 去哪里找安静的角落，当太阳与你同行时又怎样守时。
- Look for “multi-faith room” on the airport’s map | ابحث عن «غرفة الأديان» في خريطة المطار | 在机场地图上找“多信仰祈祷室”
- Ask the crew for the direction: they are asked every day | اسأل الطاقم عن الاتجاه، فهم يُسألون كل يوم | 问机组人员方向，他们每天都会被问到
- Travellers may shorten and join prayers | للمسافر أن يقصر ويجمع | 旅行者可以短礼和并礼
xian | food city original | Ten bites of the Muslim Quarter | عشرة أطباق في الحي الإسلامي | 回民街必吃的十样东西 | Come hungry, come after dark, and start with the bread soup. | تعال جائعاً، وتعال بعد الغروب، وابدأ بحساء الخبز. | 空着肚子来，天黑以后来，先从泡馍开始。
sarajevo | city unframed | Where coffee takes an hour | سراييفو حيث تأخذ القهوة ساعة | 萨拉热窝，喝一杯咖啡要一小时 | A copper pot, a cube of sugar and nobody in a hurry: a walk through the old bazaar with people who were born there. | إبريق نحاس ومكعّب سكر ولا أحد مستعجل: جولة في السوق القديم مع أهله. | 一只铜壶、一块方糖、谁也不着急：跟着本地人走一走老市集。
cairo | tips food | Fasting on the road | الصيام في السفر | 旅途中的斋戒 | You may put it off. If you would rather not, these habits help. | لك أن تؤجله، وإن أردت ألا تفعل فهذه العادات تعينك. | 你可以改日补斋；如果不想推迟，这些习惯会有帮助。
- Keep the first two days short | اجعل اليومين الأولين قصيرين | 头两天安排短一些
- Ask the hotel for suhoor the evening before | اطلب السحور من الفندق في المساء السابق | 前一晚向酒店预订封斋饭
- Dates and water belong in every bag | التمر والماء في كل حقيبة | 每个包里都放椰枣和水
cappadocia | nature | Balloons, and what to do when they stay on the ground | المناطيد، وماذا تفعل حين تبقى على الأرض | 热气球，以及它飞不起来时做什么 | One morning in three is too windy. The valleys below are worth the early hour all the same. | صباح من كل ثلاثة عاصف، والأودية تستحق الاستيقاظ المبكر في كل حال. | 三个早晨里总有一个风太大，但山谷同样值得早起。
madinah | umrah | A quiet week in Madinah | أسبوع هادئ في المدينة المنورة | 麦地那安静的一周 | Between the prayers there is time for date farms, old wells and long talks. | بين الصلوات وقت لمزارع التمر والآبار القديمة والأحاديث الطويلة. | 礼拜之间，还有时间去椰枣园、古井，慢慢聊天。
samarkand | city hot | Blue domes by train | قباب زرقاء بالقطار | 坐火车看蓝色穹顶 | Two hours from Tashkent, a thousand years back. Sit on the left. | ساعتان من طشقند وألف عام إلى الوراء. اجلس على اليسار. | 从塔什干出发两小时，回到一千年前。请坐左侧。
mostar | city silent | The bridge, the river and the divers | الجسر والنهر والغوّاصون | 古桥、河流与跳水人 | Every summer young men leap twenty metres into cold green water. Their fathers did, too. | كل صيف يقفز الشبان عشرين متراً في ماء أخضر بارد، كما فعل آباؤهم. | 每年夏天，年轻人从二十米高处跃入冰凉的绿水，他们的父辈也是如此。
marrakesh | food city | Mint tea in eleven steps | شاي بالنعناع في إحدى عشرة خطوة | 十一步泡好薄荷茶 | The glass is small, the pot is high, and no is not an answer. | الكأس صغيرة والإبريق عالٍ، ولا مكان لكلمة لا. | 杯子小，壶举高，没有人能说“不”。
petra | nature original | Petra before the crowds | البتراء قبل الزحام | 抢在人群之前看佩特拉 | The gate opens at six. By seven you have the Treasury to yourself, and the best tea of the day is the one that a Bedouin hands you on the way down. | تفتح البوابة في السادسة، وفي السابعة تكون الخزنة لك وحدك، وأطيب شاي في اليوم ما يقدمه لك بدوي في طريق النزول. | 大门六点开，七点时卡兹尼只属于你。一天里最好的茶，是下山路上贝都因人递来的那一杯。
granada | city | Andalusia, book in hand | الأندلس لمن قرأ عنها | 写给读过安达卢西亚的人 | Bring the book. Read one page in every courtyard. | أحضر الكتاب واقرأ صفحة في كل فناء. | 带上那本书，在每个庭院里读一页。
kl | food family | Kuala Lumpur on a family budget | كوالالمبور بميزانية عائلة | 一家人的省钱吉隆坡 | Hawker stalls, free parks and one tall view. | أكشاك طعام وحدائق مجانية وإطلالة عالية واحدة. | 小贩摊、免费公园和一处高空美景。
hunza | nature unframed | Hunza when the apricots bloom | هونزا حين يزهر المشمش | 杏花开时去洪扎 | Ten days in April, and a road that asks for patience. | عشرة أيام في أبريل وطريق يحتاج إلى الصبر. | 四月里的十天，一条需要耐心的路。
zanzibar | nature food | Cloves, cardamom and a white beach | قرنفل وهيل وشاطئ أبيض | 丁香、豆蔻与白沙滩 | A spice farm smells best after rain. | أطيب ما تكون مزرعة التوابل بعد المطر. | 雨后的香料园最好闻。
muscat | city nature | Frankincense, and where it grows | اللبان وأين ينمو | 乳香，以及它生长的地方 | Follow the smoke in the souk, then the road to the green wadis. | اتبع الدخان في السوق ثم الطريق إلى الأودية الخضراء. | 先跟着市集里的香烟走，再沿路去绿色峡谷。
baku | city food | Tea with jam, fire without wood | شاي بالمربّى ونار بلا حطب | 配果酱的茶，不用柴的火 | Baku for a long weekend. | باكو في عطلة طويلة. | 巴库长周末。
yogyakarta | family city | A batik of your own | باتيك من صنعك | 亲手做一块蜡染 | Three hours, a pot of wax and a grandmother who laughs at every mistake: the best souvenir of Java is the one that you have spoilt yourself. | ثلاث ساعات وقدر شمع وجدّة تضحك من كل خطأ: أجمل تذكار من جاوة ما أفسدته بيدك. | 三小时、一锅蜡，还有一位对每个错误都笑的奶奶：爪哇最好的纪念品，是你自己弄坏的那一件。
dunhuang | nature | Sleeping under the stars of Dunhuang | النوم تحت نجوم دونهوانغ | 在敦煌的星空下入睡 | Warm days, cold nights, and a camel that knows the way. | نهار دافئ وليل بارد وجمل يعرف الطريق. | 白天暖，夜里冷，骆驼认得路。
istanbul | food silent | Breakfast on the Asian side | الفطور في الجانب الآسيوي | 在亚洲一侧吃早餐 | Twenty small plates and no plans before noon. | عشرون طبقاً صغيراً ولا موعد قبل الظهر. | 二十个小碟子，中午前没有安排。
cairo | family city | The pyramids with children | الأهرامات مع الأطفال | 带孩子看金字塔 | Go early, take hats, and let them count the stones. | اذهب باكراً وخذ القبعات ودعهم يعدّون الحجارة. | 早点去，戴好帽子，让他们数石头。
kl | bare | Prayer times on every tour | مواقيت الصلاة في كل جولة | 每个行程里的礼拜时间 | |`

/** Places that have a film. */
const FILMS = [
  'langkawi',
  'istanbul',
  'makkah',
  'dunhuang',
  'tokyo',
  'marrakesh',
  'cappadocia',
  'zanzibar',
  'samarkand',
  'petra',
]

/**
 * Only marks with an entry here are shown as tags. Special marks such as "hot" or "silent" must
 * have none, as they would otherwise appear to readers.
 */
const TAGS: Record<string, TranslatedText> = {
  city: parseTranslations('City | مدن | 城市'),
  food: parseTranslations('Food | طعام | 美食'),
  umrah: parseTranslations('Umrah | عمرة | 副朝'),
  family: parseTranslations('Family | عائلة | 亲子'),
  nature: parseTranslations('Nature | طبيعة | 自然'),
  tips: parseTranslations('Good to know | معلومات مفيدة | 实用'),
  prayer: parseTranslations('Prayer | صلاة | 礼拜'),
}
/**
 * Used only on the pages of articles without advice, which describe their place instead.
 */
const HEADINGS = {
  see: parseTranslations('What to see | ماذا ترى | 看什么'),
  eat: parseTranslations('Where to eat | أين تأكل | 在哪吃'),
  sleep: parseTranslations('Where to sleep | أين تنام | 住哪里'),
}

/**
 * Takes the three cells of one text, in the order English, Arabic, Chinese, and restores the
 * separator that the parser expects. In a head line the title starts at cell 0 and the summary at
 * cell 3.
 */
const parseCells = (cells: string[], first: number) => parseTranslations(cells.slice(first, first + 3).join(' | '))

/**
 * Splits at line breaks that are not followed by "- ", so the lines of advice stay with the
 * article above them. The lookahead only tests the next characters; if it consumed them, articles
 * would lose the start of their place.
 */
const articles = rows
  .trim()
  .split(/\n(?!- )/)
  .map((block, index) => {
    // The head has the key of the place, the marks separated by spaces, and six cells of text.
    // `slice(2)` removes the "- " in front of advice. The key must exist in `places`: the lookup
    // is not checked, and a wrong one would only fail later, when the drawing of the place is
    // read.
    const [head = '', ...advice] = block.split('\n')
    const [place = '', marks = '', ...texts] = head.split(' | ')
    return {
      id: 101 + index,
      place: places.get(place)!,
      marks: marks.split(' '),
      title: parseCells(texts, 0),
      summary: parseCells(texts, 3),
      advice: advice.map(line => parseCells(line.slice(2).split(' | '), 0)),
    }
  })
/**
 * Derived from the parser above, so a field added there is available in the functions below
 * without another declaration.
 */
type Article = (typeof articles)[number]

/**
 * In milliseconds, to be subtracted from `Date.now()`.
 */
const DAY = 24 * 60 * 60 * 1000

/**
 * Returns a partial record because one of the articles leaves out most fields on purpose. The
 * marks decide what is filled in: the first article, marked "city food hot original", gets the
 * tags City and Food, the attribute "hot" and `original` set to "Y".
 */
function toArticleContent(
  { id, place, marks, title, summary }: Article,
  language: string,
  site: string,
): Partial<GuideContent> {
  // The language is part of the link because the page is requested separately and would not know
  // it otherwise. `site` is expected without a slash at the end.
  const requiredFields = {
    contentId: id,
    title: translate(title, language),
    link: `${site}/guide/${id}?lang=${language}`,
  }
  // Has to come before the other fields are built. The row with this mark has no summary text, so
  // there would be nothing to translate.
  if (marks.includes('bare')) return requiredFields
  // `original` is text in both cases, and "0" is truthy in JavaScript, so compare it with "Y"
  // instead of testing it. Each article is four days older than the one before: 101 was published
  // 4 days ago and 110 was 40 days ago. The time is calculated per request, so the articles never
  // grow old.
  return {
    ...requiredFields,
    contentType: 'article',
    summary: translate(summary, language),
    logo: getDrawingUrl(`views/${place.drawing}`),
    tags: marks.flatMap(mark => (TAGS[mark] ? [translate(TAGS[mark], language)] : [])),
    attributes: marks.filter(mark => mark === 'hot'),
    original: marks.includes('original') ? 'Y' : '0',
    publishTime: Date.now() - (id - 100) * 4 * DAY,
  }
}

/**
 * Films have no texts of their own: title and summary are put together from the place. Their ids
 * start at 201, which keeps them apart from the articles as long as there are no more than a
 * hundred of those.
 */
function toFilmContent(key: string, index: number, language: string, site: string): Partial<GuideContent> {
  // The title needs the first sight, so a place listed in `FILMS` must have at least one. The
  // drawing's name serves twice, for the cover picture and for the name of the video file.
  const { name, slogan: mood, drawing: view, sights } = places.get(key)!
  // Gives its date as ISO text in `createTime`, whereas articles have a number in `publishTime`,
  // so a reader of the mixed list has to handle both. The first film is 2 days old and each
  // further one 9 days older.
  return {
    contentId: 201 + index,
    contentType: 'video',
    title: `${translate(name, language)}: ${translate(sights[0]!.name, language)}`,
    summary: translate(mood, language),
    logo: getDrawingUrl(`views/${view}`),
    link: `${site}/films/${view}.webm`,
    createTime: new Date(Date.now() - (index * 9 + 2) * DAY).toISOString(),
  }
}

/** Returns the articles, every second of them followed by a film. `site` is the URL of their web pages. */
export const getGuideContents = (language: string, site: string) =>
  articles.flatMap((article, index) => {
    // For an odd index the result is a fraction such as 0.5, which is no element of the array, so
    // the article gets no film. Index 18 leads to the tenth and last film; from index 20 on the
    // list has run out and only articles follow.
    const film = FILMS[index / 2]
    return [
      toArticleContent(article, language, site),
      ...(film ? [toFilmContent(film, index / 2, language, site)] : []),
    ]
  })

/**
 * Compares as text, so an id from a URL can be passed as it is, and "0101" or "101x" does not
 * match. Returns undefined for unknown ids and for those of films, which have no page here.
 */
export const findArticle = (id: string) => articles.find(article => String(article.id) === id)

/**
 * The lines are inserted as HTML, because the callers pass elements such as `small` and `bdi` in
 * them. Plain text with special characters has to be escaped before it gets here.
 */
const renderList = (title: TranslatedText, lines: string[], language: string) =>
  `<h2>${translate(title, language)}</h2><ul>${lines.map(line => `<li>${line}</li>`).join('')}</ul>`

/** Returns the article's web page. */
export function renderArticlePage({ place, title, summary, advice }: Article, language: string) {
  // Binds the language once for the many texts of the page.
  const toText = (text: TranslatedText) => translate(text, language)
  // An article with advice shows just that list. Without any, the page would be nearly empty, so
  // it lists the sights, restaurants and hotel of the place. Names of restaurants and hotels are
  // not translated; `bdi` isolates them so that they do not disturb the order of the text around
  // them on an Arabic page. For the same reason the opening hours are marked as left-to-right.
  const body = advice.length
    ? `<ul>${advice.map(line => `<li>${toText(line)}</li>`).join('')}</ul>`
    : renderList(
        HEADINGS.see,
        place.sights.map(({ name, hours }) => `${toText(name)} <small dir="ltr">${hours} h</small>`),
        language,
      ) +
      renderList(
        HEADINGS.eat,
        place.restaurants.map(({ name, cuisine: kitchen }) => `<bdi>${name}</bdi> <small>${toText(kitchen)}</small>`),
        language,
      ) +
      renderList(HEADINGS.sleep, [`<bdi>${place.hotel}</bdi>`], language)
  // Only the first two letters of the language go into `lang`, so "zh-CN" becomes "zh". Any code
  // that starts with "ar" turns the layout around, including the side on which lists are indented.
  // The styles are part of the page, so apart from the drawing it needs no other file.
  return `<!doctype html><html lang="${language.slice(0, 2)}" dir="${language.startsWith('ar') ? 'rtl' : 'ltr'}"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${toText(title)}</title>
<style>body{margin:0 auto 32px;max-width:640px;font:17px/1.6 system-ui,sans-serif;color:#282828}img{display:block;width:100%}h1,h2,p,ul{margin:20px}h1{font-size:26px;line-height:1.25}h2{font-size:19px}p{color:#616875}li{margin-block:10px}small{color:#616875}</style>
<img src="${getDrawingUrl(`views/${place.drawing}`)}" alt=""><h1>${toText(title)}</h1><p>${toText(summary)}</p>${body}</html>`
}
