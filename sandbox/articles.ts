/*
 * Turns a text table into sample articles once, at load, and shapes them for the list and the
 * detail page. Titles keep all their languages until a row is requested, when `toArticleRow` picks
 * one; `toArticleDetail` extends that row with the body.
 */
import { getDrawingUrl } from './drawings'
import { translate, parseTranslations } from './texts'

/** category | cover | presented product | title */
const ROWS = `
1 | goods/dates-mixed | 1 | How to choose dates, and keep them soft | كيف تختار التمر وتحفظه طرياً | 如何挑选椰枣并保持软糯
1 | goods/honey | 3 | What real Sidr honey tastes like | مذاق عسل السدر الأصلي | 真正的枣花蜜是什么味道
1 | goods/olive-oil | 5 | One olive grove, four generations | بستان زيتون وأربعة أجيال | 一片橄榄园，四代人
1 | offers/coffee | 0 | Coffee from the terraces of Yemen | قهوة من مدرجات اليمن | 也门梯田里的咖啡
2 | goods/prayer-mat-green | 2 | Packing a prayer mat for a long journey | سجادة الصلاة في السفر الطويل | 长途旅行带哪种礼拜毯
2 | offers/gift-boxes | 0 | Ten gifts for Eid that arrive in time | عشر هدايا للعيد تصل في وقتها | 十份准时送达的开斋节礼物
2 | goods/hijab-rose | 7 | Chiffon, jersey or cotton? | شيفون أم جيرسيه أم قطن؟ | 雪纺、针织还是棉？
2 | goods/attar-oud | 8 | Scents without alcohol, explained | العطور الخالية من الكحول | 无酒精香氛入门
3 | offers/olives | 0 | Five salads for warm evenings | خمس سلطات لأمسيات الصيف | 夏夜五道沙拉
3 | goods/rice | 13 | Rice that never sticks | أرز لا يلتصق أبداً | 粒粒分明的米饭
3 | goods/sesame-paste | 19 | Tahini in the kitchen, from soup to cake | الطحينة من الحساء إلى الكعك | 芝麻酱：从汤到蛋糕
3 | offers/chilli-paste | 0 | Harissa at home in twenty minutes | هريسة منزلية في عشرين دقيقة | 二十分钟自制哈里萨辣酱
3 | goods/mint-tea | 12 | The right way to pour mint tea | الطريقة الصحيحة لصب الشاي بالنعناع | 薄荷茶的正确倒法
3 | goods/dried-mango | 14 | Snacks for a day of walking | وجبات خفيفة ليوم من المشي | 徒步一天的零食
3 | goods/fig-jam | 11 | Jam with half the sugar | مربى بنصف السكر | 少一半糖的果酱`

/**
 * The position is the link to the table: the first name is category 1 in `ROWS`, so reordering
 * would move articles to other categories.
 */
const CATEGORIES = ['Makers | صنّاع | 匠人', 'Guides | أدلة | 指南', 'Recipes | وصفات | 食谱'].map(parseTranslations)
const ARTICLE_TEXT = parseTranslations(
  'Good things need little explaining, but a few words help. Buy small amounts, look at the day of packing, and ask who made it: whoever is proud of their work gives you a name. | الأشياء الجيدة لا تحتاج إلى شرح طويل، لكن بضع كلمات تساعد. اشترِ كميات صغيرة، وانظر إلى تاريخ التعبئة، واسأل عمن صنعها: من يفخر بعمله يعطيك اسماً. | 好东西不需要太多解释，但几句话会有帮助。少量购买，看清包装日期，问问是谁做的：以作品为荣的人会告诉你名字。',
)
const DAY = 86_400_000

export const getArticleCategories = (language: string) =>
  CATEGORIES.map((name, index) => ({ id: index + 1, name: translate(name, language) }))

export const sampleArticles = ROWS.trim()
  .split('\n')
  .map((row, index) => {
    // The title contains bars itself, so its languages arrive as separate cells, collected by the
    // rest element and joined again for `parseTranslations`.
    const [category, cover = '', product, ...title] = row.split('|').map(part => part.trim())
    // Values follow from the position, so they vary without being random. At index 5, `visit` is
    // 240 + 4885 % 4000 = 1125, and the article is 27 days old; the first one is 2 days old.
    return {
      id: index + 1,
      category: Number(category),
      cover: getDrawingUrl(cover as 'goods/honey'),
      productId: Number(product),
      title: parseTranslations(title.join('|')),
      visit: 240 + ((index * 977) % 4000),
      time: Date.now() - (index * 5 + 2) * DAY,
    }
  })
type Article = (typeof sampleArticles)[number]

/**
 * For ids divisible by 4 the `&&` gives 0, and spreading 0 adds nothing, so articles 4, 8 and 12
 * have no author or visit count. The date is the UTC day.
 */
export const toArticleRow = ({ id, title, cover, time, visit, productId }: Article, language: string) => ({
  id,
  title: translate(title, language),
  createTime: new Date(time).toISOString().slice(0, 10),
  imageInput: cover,
  ...(id % 4 && { author: 'Tesmira', visit }),
  productId,
})

/**
 * All articles share one body text, shown above and below their own cover.
 */
export const toArticleDetail = (article: Article, language: string) => ({
  ...toArticleRow(article, language),
  content: `<p>${translate(ARTICLE_TEXT, language)}</p><p><img src="${article.cover}"></p><p>${translate(ARTICLE_TEXT, language)}</p>`,
})
