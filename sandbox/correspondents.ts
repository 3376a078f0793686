/** A person who writes to the sample account, with the previous messages. */
interface Correspondent {
  /**
   * 101 plus the position in the table, except for the last person, who gets 900. companies.ts
   * takes over this number for contacts who also have a conversation.
   */
  uid: number
  /**
   * Also the key by which companies.ts finds its contact persons, so renaming someone here breaks
   * that link unless the company row changes too. It can be the name of a business or a service
   * account.
   */
  nickname: string
  /**
   * Path of the picture, or empty if the row names none.
   */
  avatar: string
  /** The language in which they read and write. */
  lang: string
  /**
   * Where the conversation comes from, copied unchanged from the row: TRADE, SYSTEM,
   * TRAVEL_PRODUCT or USER_FEEDBACK.
   */
  source: string
  /** Time since the last message. */
  minutesAgo: number
  /** Number of messages that the sample account has not read. */
  unread: number
  /**
   * In the order of the rows, oldest first. Messages carry no time of their own; only minutesAgo
   * places the last one in time.
   */
  messages: Message[]
}

/**
 * One message of a conversation. The text has entries for "en", "ar" and "zh", plus one in the
 * person's language if the row has a fourth column. selectTranslation reads it by the first two
 * letters of a language code, so "zh-CN" finds "zh", and a language without an entry falls back to
 * English.
 */
interface Message {
  /** Whether the sample account wrote this message. */
  isFromSampleUser: boolean
  /** Whether this is the first message of a new day. */
  startsNewDay: boolean
  /** The text by language. */
  text: Record<string, string>
}

/** Returns the text in the given language, or in English if there is no translation. */
export const selectTranslation = (text: Record<string, string>, language: string) =>
  text[language.slice(0, 2)] ?? text.en ?? ''

/**
 * name | language | picture | source | minutes ago | unread
 * followed by the messages: - received, + sent, ~ on a later day; in English, Arabic, Chinese and the person's language
 */
const rows = `
Yusuf Mansoor | ar | man-beard-medium-dark | TRADE | 6 | 2
- Good evening! The new dates are in: large and soft, in boxes of 5 kg. | مساء الخير! وصل التمر الجديد: كبير وطري، في صناديق 5 كغ. | 晚上好！新椰枣到货了：又大又软，每箱 5 公斤。
+ Lovely! What do 2 tonnes cost, delivered to Port Klang? | رائع! كم سعر طنين مع التوصيل إلى ميناء كلانج؟ | 太好了！两吨送到巴生港多少钱？
~- AED 38,400, with the halal certificate and all papers. | 38,400 درهم، مع شهادة الحلال وكل الوثائق. | 38,400 迪拉姆，含清真证书和全部文件。
+ Then let us go ahead. | إذن لنبدأ. | 那就这么定了。
- The container is booked for Monday. | حُجزت الحاوية ليوم الاثنين. | 集装箱订在星期一。
- The new harvest is in: large and soft, ideal for gifts. Shall I keep 200 boxes for you? | وصل المحصول الجديد: كبير وطري ومثالي للهدايا. هل أحجز لك 200 صندوق؟ | 新一季椰枣到了：又大又软，送礼正好。给您留 200 箱吗？
Tesmira Orders | en | package | SYSTEM | 95 | 1
- Thank you for your order. We are packing it now. | شكرًا لطلبك. نجهّزه الآن. | 感谢您的订购，我们正在打包。
~- Your parcel is on its way to Kuala Lumpur. | طردك في الطريق إلى كوالالمبور. | 您的包裹正在发往吉隆坡。
Elif Yılmaz | tr | woman-with-headscarf-light | TRADE | 200 | 3
+ Hello Elif, do your olive soaps come without palm oil? | مرحبًا إليف، هل صابون الزيتون لديك خالٍ من زيت النخيل؟ | 你好 Elif，你们的橄榄皂不含棕榈油吗？ | Merhaba Elif, zeytinyağlı sabunlarınız palm yağı içermiyor mu?
- Yes, only olive oil, laurel and water. | نعم، زيت زيتون وغار وماء فقط. | 是的，只有橄榄油、月桂和水。 | Evet, yalnızca zeytinyağı, defne ve su.
~- I spoke with the workshop this morning. | تحدثت مع الورشة هذا الصباح. | 今天早上我和作坊谈过了。 | Bu sabah atölyeyle konuştum.
- We can print your name on the paper band. | يمكننا طباعة اسمك على الشريط الورقي. | 我们可以把您的名字印在纸带上。 | Kâğıt bandın üzerine adınızı basabiliriz.
- The soap samples are ready. Where shall I send them? | عينات الصابون جاهزة. إلى أين أرسلها؟ | 香皂样品准备好了，寄到哪里？ | Sabun numuneleri hazır. Nereye göndereyim?
Siti Nurhaliza Tours | ms | woman-with-headscarf-medium | TRAVEL_PRODUCT | 310 | 0
+ Hello, I'm interested in the walk through Kampung Baru. | مرحبًا، أنا مهتمة بالجولة في كامبونغ بارو. | 你好，我对甘榜巴鲁步行游感兴趣。 | Helo, saya berminat dengan jalan-jalan di Kampung Baru.
- See you on Saturday at eight, in front of the mosque. | نلتقي السبت في الثامنة أمام المسجد. | 星期六八点，清真寺门口见。 | Jumpa hari Sabtu pukul lapan, di hadapan masjid.
马国强 | zh | man-cook-light | TRADE | 1400 | 0
- 500 packs left the factory today. | غادرت 500 عبوة المصنع اليوم. | 今天有 500 包从工厂发出。
+ Thank you, the noodles arrived in good shape. | شكرًا، وصلت المعكرونة بحالة جيدة. | 谢谢，面条完好到货了。
Karim Haddad | ar | | TRADE | 4300 | 0
+ Until when is your certificate valid? | حتى متى شهادتكم سارية؟ | 你们的证书有效期到什么时候？
- Our olive oil is certified until next October. | زيت الزيتون لدينا معتمد حتى أكتوبر القادم. | 我们的橄榄油认证有效期到明年十月。
Noor Foods Sdn Bhd | ms | convenience-store | TRADE | 5700 | 0
- We can load the container on Monday. | يمكننا تحميل الحاوية يوم الاثنين. | 我们星期一可以装柜。 | Kami boleh memuatkan kontena pada hari Isnin.
Tesmira Points | en | star | SYSTEM | 7200 | 0
- You have earned 20 points for your review. | كسبت 20 نقطة مقابل تقييمك. | 您的评价获得了 20 积分。
Sarah Bennett | en | woman-curly-hair-light | TRADE | 8700 | 0
- Do your spice mixes ship to Leeds? | هل تشحنون خلطات التوابل إلى ليدز؟ | 你们的混合香料发往利兹吗？
+ They do, within ten days. | نعم، خلال عشرة أيام. | 可以，十天内到。
Budi Santoso | id | man-medium | TRADE | 9900 | 0
- The coffee from Gayo is roasted and packed. | بن غايو محمّص ومعبّأ. | 加幼咖啡已经烘好装袋。 | Kopi Gayo sudah disangrai dan dikemas.
Fatima Zahra Alaoui | fr | woman-with-headscarf-medium-light | TRADE | 10800 | 0
- The argan oil is pressed by our cooperative in Essaouira. | زيت الأركان تعصره تعاونيتنا في الصويرة. | 摩洛哥坚果油由我们索维拉的合作社压榨。 | L'huile d'argan est pressée par notre coopérative à Essaouira.
+ How small may the first order be? | ما أصغر كمية للطلب الأول؟ | 首单最少多少？ | Quelle est la quantité minimale pour une première commande ?
- Twenty litres, if that suits you. | عشرون لترًا، إن ناسبك ذلك. | 二十升，您看行吗？ | Vingt litres, si cela vous convient.
عبد الرحمن الشامي | ar | old-man-medium-light | TRADE | 12100 | 0
- The sweets keep for three months, even in summer. | تبقى الحلويات ثلاثة أشهر حتى في الصيف. | 甜点即使在夏天也能放三个月。
Ayşe Demir | tr | woman-with-headscarf-medium-dark | TRAVEL_PRODUCT | 13600 | 0
- The boat leaves from Eminönü at ten. | ينطلق القارب من إمينونو في العاشرة. | 船十点从艾米诺努出发。 | Tekne saat onda Eminönü'nden kalkıyor.
Imran Qureshi | ur | man-beard-medium | TRADE | 15000 | 0
- The basmati of this year is longer and drier. | أرز البسمتي هذا العام أطول وأجف. | 今年的巴斯马蒂米更长更干。 | اس سال کا باسمتی چاول زیادہ لمبا اور خشک ہے۔
Nasrin Akter | bn | woman-with-headscarf-dark | TRADE | 16400 | 0
- The prayer rugs are woven by forty women in Rangpur. | تنسج سجادات الصلاة أربعون امرأة في رانغبور. | 这些礼拜毯由朗布尔的四十位妇女织成。 | জায়নামাজগুলো রংপুরের চল্লিশজন নারী বোনেন।
Thomas Weber | de | man-medium-light | TRADE | 17800 | 0
- Our gelatine is made from fish, with the papers to show it. | الجيلاتين لدينا من السمك، ومعه الوثائق التي تثبت ذلك. | 我们的明胶以鱼为原料，附有证明文件。 | Unsere Gelatine ist aus Fisch, mit Nachweis.
Aigul Karimova | ru | woman-medium | TRADE | 19300 | 0
- The honey comes from the mountains near Osh. | العسل من الجبال قرب أوش. | 蜂蜜来自奥什附近的山区。 | Мёд — с гор под Ошем.
Reza Tehrani | fa | man-beard-medium-light | TRADE | 20700 | 0
- The saffron was picked two weeks ago. | قُطف الزعفران قبل أسبوعين. | 藏红花是两周前采的。 | زعفران دو هفته پیش چیده شده است.
Ana Souza | pt | woman-curly-hair-medium | TRADE | 22200 | 0
- The chicken ships frozen from Paranaguá. | يُشحن الدجاج مجمّدًا من باراناغوا. | 鸡肉从巴拉那瓜冷冻发运。 | O frango sai congelado de Paranaguá.
Rohan Khan | hi | man-dark | TRADE | 23600 | 0
- The attars are free of alcohol. | العطور خالية من الكحول. | 这些香油不含酒精。 | इत्र में अल्कोहल नहीं है।
Umar Farouk | en | man-beard-dark | TRADE | 25000 | 0
- Day 1: the ship is where it should be. | اليوم 1: السفينة حيث ينبغي أن تكون. | 第 1 天：货船位置正常。
李秀英 | zh | old-woman-light | TRADE | 26400 | 0
- The wolfberries are dried in the sun, without sulphur. | يُجفف التوت الذئبي تحت الشمس بلا كبريت. | 枸杞是自然晒干的，不含硫。
Dewi Lestari | id | woman-with-headscarf-medium | TRAVEL_PRODUCT | 27900 | 0
- Bring good shoes for the sunrise at Borobudur. | أحضري حذاءً جيدًا لشروق الشمس في بوروبودور. | 去婆罗浮屠看日出请穿好走的鞋。 | Bawa sepatu yang nyaman untuk matahari terbit di Borobudur.
Hana Suzuki | en | woman-cook-light | TRADE | 29300 | 0
- The miso is brewed without alcohol. | يُخمّر الميسو بلا كحول. | 味噌酿造不加酒精。
Noura Al Harbi | ar | woman-with-headscarf-medium-light | TRAVEL_PRODUCT | 30700 | 0
- The hotel is six minutes from the Haram on foot. | الفندق على بعد ست دقائق من الحرم سيرًا. | 酒店步行六分钟到禁寺。
Tesmira Travel | en | luggage | SYSTEM | 32100 | 0
- Your booking has been confirmed. | تم تأكيد حجزك. | 您的预订已确认。
Mehmet Kaya | tr | man-beard-light | TRADE | 33500 | 0
- The hazelnuts are from Giresun. | البندق من غيرسون. | 榛子产自吉雷松。 | Fındıklar Giresun'dan.
Aisyah Tan | ms | woman-with-headscarf-light | TRADE | 35000 | 0
- The kaya jam is sold out until Friday. | نفدت مربى الكايا حتى الجمعة. | 咖椰酱星期五前缺货。 | Jem kaya habis dijual sehingga Jumaat.
Zainab Bello | en | woman-with-headscarf-dark | TRADE | 36500 | 0
- The shea butter is unrefined, in jars of 200 g. | زبدة الشيا غير مكررة، في عبوات 200 غ. | 乳木果油未经精炼，每罐 200 克。
Tesmira Support | en | headphone | USER_FEEDBACK | 1700 | 0
+ My check-in was not counted. | لم يُحتسب تسجيل وصولي. | 我的打卡没有计入。
- It is now: 10 points are yours. | احتُسب الآن: لك 10 نقاط. | 现在计入了：您获得 10 积分。
- Glad we could help, Amina. Have a lovely evening! | سعداء بمساعدتك يا أمينة. مساء جميل! | 很高兴能帮到您，Amina。祝您晚上愉快！`

/**
 * Filled row by row: a header row appends a person, and the message rows below it add to whoever
 * is last. The order of the rows is therefore the only link between a message and its
 * conversation.
 */
const people: Correspondent[] = []
for (const row of rows.trim().split('\n')) {
  // Splits a message row into the optional "~", the sign and the text. "~- Your parcel" gives "~",
  // "-" and "Your parcel". The sign must be followed by a space.
  const match = /^(~?)([-+]) (.+)$/.exec(row)
  // Any row that is not a message counts as a header. A blank row or a message with a mistyped
  // sign would therefore start a new person, take a uid and receive the messages that follow.
  if (!match) {
    // Splits at the bare bar and trims, so that an empty picture column keeps its place and the
    // source is not read as a picture.
    const [nickname = '', lang = '', picture, source = '', ago, unread] = row.split('|').map(part => part.trim())
    // The length is read before the push, so the first person gets 101 and the second 102. A
    // person inserted in the middle renumbers those who follow. Adding new people just before the
    // last block avoids this, because the last person's uid is replaced after the loop.
    people.push({
      uid: 101 + people.length,
      nickname,
      lang,
      avatar: picture ? `/pictures/person/${picture}.jpg` : '',
      source,
      minutesAgo: Number(ago),
      unread: Number(unread),
      messages: [],
    })
    // A header has no message text, and match is null here, so the code below must not run for it.
    continue
  }
  // The destructured array is the person's own, not a copy, so pushing to it extends the
  // conversation. A message row above the first header would throw here, because there is no last
  // person yet.
  const { lang, messages: lines } = people.at(-1)!
  // The texts are split at a bar with its spaces, so a message must not contain that sequence
  // itself. The fourth column is missing for people who read one of the first three languages, and
  // own is then undefined.
  const [en = '', ar = '', zh = '', own] = match[3]!.split(' | ')
  // Spreading undefined adds nothing, so a row with three columns gives just en, ar and zh. With a
  // fourth column, a person whose lang is "tr" gets a "tr" entry as well. A sign of "+" marks the
  // sample account as the writer; "-" marks the other person.
  lines.push({
    startsNewDay: match[1] === '~',
    isFromSampleUser: match[2] === '+',
    text: { en, ar, zh, ...(own && { [lang]: own }) },
  })
}

// the account that the app opens for support requests
people.at(-1)!.uid = 900
/**
 * Looked up by the exact name in the table. If that header is renamed, the result is undefined and
 * the next statement throws while the module loads.
 */
const longConversation = people.find(({ nickname }) => nickname === 'Umar Farouk')!
// Replaces the single message in the table with 1500 numbered ones, which gives one very long
// conversation. The new array is complete before it is assigned, so messages[0] remains the
// original template throughout. Only the first "1" in each translation is replaced, so the day
// number must be the first "1" in the text: index 41 turns "Day 1" into "Day 42". Indexes 4, 9, 14
// and so on count as written by the sample account, 300 in total.
longConversation.messages = Array.from({ length: 1500 }, (_, index) => ({
  isFromSampleUser: index % 5 === 4,
  startsNewDay: false,
  text: Object.fromEntries(
    Object.entries(longConversation.messages[0]!.text).map(([language, text]) => [
      language,
      text.replace('1', String(index + 1)),
    ]),
  ),
}))

/**
 * The same array under another name, not a copy, so a change made by one importer is seen by the
 * others. It keeps the order of the table, which is not strictly by time: the last person wrote
 * 1700 minutes ago, the one before 36500. The replies below have the same shape as a message's
 * text, so selectTranslation works for them too.
 */
export const correspondents = people

/** Replies of sample contacts to a message of the user, used in turn. */
export const SAMPLE_REPLIES: Record<string, string>[] = [
  {
    en: 'Thank you! I will write back today.',
    ar: 'شكرًا! سأرد عليك اليوم.',
    zh: '谢谢！我今天回复您。',
    ms: 'Terima kasih! Saya akan balas hari ini.',
    id: 'Terima kasih! Saya balas hari ini.',
    tr: 'Teşekkürler! Bugün yanıt vereceğim.',
    ur: 'شکریہ! میں آج جواب دوں گا۔',
    fr: 'Merci ! Je vous réponds aujourd’hui.',
    de: 'Danke! Ich antworte heute noch.',
    ru: 'Спасибо! Отвечу сегодня.',
    bn: 'ধন্যবাদ! আজই উত্তর দেব।',
    hi: 'धन्यवाद! मैं आज ही जवाब दूँगा।',
    fa: 'ممنون! امروز پاسخ می‌دهم.',
    pt: 'Obrigado! Respondo ainda hoje.',
  },
  {
    en: 'That works for us.',
    ar: 'هذا يناسبنا.',
    zh: '我们没问题。',
    ms: 'Itu sesuai untuk kami.',
    id: 'Itu cocok untuk kami.',
    tr: 'Bizim için uygun.',
    ur: 'یہ ہمارے لیے ٹھیک ہے۔',
    fr: 'Cela nous convient.',
    de: 'Das passt für uns.',
    ru: 'Нас это устраивает.',
    bn: 'এটা আমাদের জন্য ঠিক আছে।',
    hi: 'यह हमारे लिए ठीक है।',
    fa: 'برای ما مناسب است.',
    pt: 'Para nós está bem.',
  },
]
