/*
 * Generates the reviews of a product by cycling through fixed texts, buyers and the product's own
 * variants. Nothing is stored: the content follows from the product's id and the position in the
 * list, while the dates are counted back from the current time. Other sample data can borrow the
 * buyers.
 */
import type { ProductReview } from '../src/api/product'
import { getVariantName, type ShopProduct } from './goods'
import { translate, parseTranslations, type TranslatedText } from './texts'

export type ShopProductReview = ProductReview & { score: number }

/** Score and text of each sample review. */
const SAMPLE_TEXTS: [number, TranslatedText][] = [
  [
    5,
    'Soft, fresh and not too much of anything. It looked lovely on the iftar table and came within three days. | طازج ومتوازن تماماً. بدا رائعاً على مائدة الإفطار ووصل خلال ثلاثة أيام. | 新鲜适口，摆在开斋餐桌上很漂亮，三天就到了。',
  ],
  [
    5,
    'My mother asked for a second one. That says it all. | طلبت أمي واحدة أخرى، وهذا يكفي. | 妈妈又要了一份，这就说明一切。',
  ],
  [
    4,
    'Just as in the picture. The box had a dent, but nothing inside was harmed. | كما في الصورة تماماً. كان في العلبة انبعاج، لكن المحتوى سليم. | 和图片一样。外盒有点压痕，里面完好。',
  ],
  [
    5,
    'Bought it as a gift for Eid, and will again. | اشتريته هدية للعيد وسأعيد الشراء. | 买来当开斋节礼物，还会再买。',
  ],
  [
    3,
    'Good, but smaller than I thought. Look at the size before you order. | جيد، لكنه أصغر مما توقعت. انتبهوا للمقاس قبل الطلب. | 不错，但比想象的小，下单前请看清规格。',
  ],
  [5, 'Honest price and careful packing. | سعر عادل وتغليف متقن. | 价格实在，包装用心。'],
  [
    1,
    'It came a week late and nobody answered my messages. | وصل متأخراً أسبوعاً ولم يرد أحد على رسائلي. | 晚到了一周，发消息也没人回。',
  ],
].map(([score, words]) => [score as number, parseTranslations(words as string)])

/** Authors of the shop's sample reviews. */
export const SAMPLE_BUYERS = [
  ['Nadia K.', 'woman-with-headscarf-medium'],
  ['يوسف', 'man-beard-medium'],
  ['Siti', 'woman-with-headscarf-medium-light'],
  ['马小兰', ''],
  ['Omar F.', 'man-dark'],
  ['Camille', 'woman-curly-hair-light'],
].map(([nickname = '', face]) => ({ nickname, avatar: face ? `/pictures/person/${face}.jpg` : '' }))
/**
 * Added only to reviews with fewer than three stars, which among the samples is the one about the
 * late parcel.
 */
const SHOP_REPLY = parseTranslations(
  'Thank you for telling us. We have written to you to put it right. | شكراً لإخبارنا. كتبنا إليكم لنصلح الأمر. | 感谢反馈，我们已联系您处理。',
)
const DAY = 86_400_000

/** Many for the first product, none for some others. */
const getReviewCount = ({ id }: ShopProduct) => (id === 1 ? 128 : id % 9 === 0 ? 0 : (id * 5) % 31)

/**
 * The newest review comes first: it is one day old, and each further one is two days older, so
 * index 10 is 21 days old.
 */
export const createSampleProductReviews = (product: ShopProduct, language: string) =>
  Array.from({ length: getReviewCount(product) }, (_, index): ShopProductReview => {
    // The id shifts the start, so neighbouring products do not begin with the same text.
    const [score, text] = SAMPLE_TEXTS[(index + (product.id - 1)) % SAMPLE_TEXTS.length]!
    // Starts again at the first variant when there are more reviews than variants.
    const variant = product.variants[index % product.variants.length]!
    // Product 1 uses the ids 1000 to 1127. Every fifth review lacks its variant, and only every
    // third has pictures, led by that of the reviewed variant.
    return {
      id: product.id * 1000 + index,
      ...SAMPLE_BUYERS[(product.id + index) % SAMPLE_BUYERS.length]!,
      score,
      createTime: new Date(Date.now() - (index * 2 + 1) * DAY).toISOString().slice(0, 10),
      sku: index % 5 === 4 ? undefined : getVariantName(variant, language),
      comment: translate(text, language),
      pics:
        index % 3
          ? []
          : [...new Set([variant.picture, product.picture, ...product.variants.map(({ picture }) => picture)])].slice(
              0,
              3,
            ),
      merchantReplyContent: score < 3 ? translate(SHOP_REPLY, language) : undefined,
    }
  })
