import type { Restaurant } from './restaurants'

/** A review in its original language, with the stored translations. */
type SampleText = { language: string; score: number } & Record<'en' | 'ar' | 'zh' | 'id' | 'fr', string>

const sampleTexts: SampleText[] = [
  {
    language: 'en',
    score: 5,
    en: 'Best lamb I have had in this city, and the staff showed us the prayer room without being asked.',
    ar: 'أفضل لحم ضأن أكلته في هذه المدينة، وقد أرشدنا الموظفون إلى المصلى دون أن نسأل.',
    zh: '这座城市里我吃过最好的羊肉，店员还主动带我们去祈祷室。',
    id: 'Daging domba terenak di kota ini, dan pelayannya menunjukkan musala tanpa diminta.',
    fr: 'Le meilleur agneau de la ville, et le personnel nous a montré la salle de prière sans qu’on le demande.',
  },
  {
    language: 'ar',
    score: 5,
    ar: 'المكان نظيف والطعام يصل ساخناً. الأطفال أحبوا الخبز الطازج كثيراً.',
    en: 'The place is clean and the food comes hot. The children loved the fresh bread.',
    zh: '店里干净，菜上来是热的。孩子们特别喜欢现烤的面包。',
    id: 'Tempatnya bersih dan makanan datang hangat. Anak-anak suka sekali roti segarnya.',
    fr: 'L’endroit est propre et les plats arrivent chauds. Les enfants ont adoré le pain frais.',
  },
  {
    language: 'zh',
    score: 4,
    zh: '汤很香，面也筋道，就是周末要排二十分钟的队。',
    en: 'Fragrant broth and springy noodles, but you queue for twenty minutes at the weekend.',
    ar: 'المرق عطِر والمعكرونة رائعة، لكن الانتظار عشرون دقيقة في عطلة الأسبوع.',
    id: 'Kuahnya wangi dan mienya kenyal, tapi akhir pekan antre dua puluh menit.',
    fr: 'Un bouillon parfumé et des nouilles fermes, mais vingt minutes de queue le week-end.',
  },
  {
    language: 'id',
    score: 5,
    id: 'Sambalnya juara! Porsinya besar dan harganya ramah di kantong.',
    en: 'The sambal is a winner! Big portions, and easy on the wallet.',
    ar: 'السامبال رائع! الحصص كبيرة والأسعار مناسبة.',
    zh: '参巴酱太棒了！分量大，价格也实惠。',
    fr: 'Le sambal est champion ! De grosses portions à petit prix.',
  },
  {
    language: 'fr',
    score: 3,
    fr: 'Très bon thé à la menthe, mais le service était un peu lent ce soir-là.',
    en: 'Very good mint tea, but service was a little slow that evening.',
    ar: 'شاي بالنعناع ممتاز، لكن الخدمة كانت بطيئة قليلاً تلك الليلة.',
    zh: '薄荷茶非常好，不过那天晚上上菜有点慢。',
    id: 'Teh mintnya enak sekali, tetapi pelayanannya agak lambat malam itu.',
  },
  {
    language: 'en',
    score: 2,
    en: 'Tasty, but our order was mixed up twice & the table was sticky.',
    ar: 'لذيذ، لكن طلبنا اختلط مرتين والطاولة كانت لزجة.',
    zh: '味道不错，可是点的菜弄错了两次，桌子也黏黏的。',
    id: 'Enak, tapi pesanan kami tertukar dua kali dan mejanya lengket.',
    fr: 'Bon, mais notre commande a été mélangée deux fois et la table collait.',
  },
  {
    language: 'ar',
    score: 4,
    ar: 'أنصح بالمندي. مواقف السيارات قليلة، فتعالوا مبكراً.',
    en: 'Try the mandi. There is little parking, so come early.',
    zh: '推荐焖羊肉饭。停车位很少，请早点来。',
    id: 'Coba mandinya. Parkirnya sedikit, jadi datanglah lebih awal.',
    fr: 'Essayez le mandi. Peu de places de parking, venez tôt.',
  },
  {
    language: 'id',
    score: 4,
    id: 'Suasananya tenang, cocok untuk kerja sambil ngopi ☕️',
    en: 'A calm place, just right for working over a coffee ☕️',
    ar: 'أجواء هادئة تناسب العمل مع فنجان قهوة ☕️',
    zh: '环境安静，适合边喝咖啡边工作 ☕️',
    fr: 'Une ambiance calme, parfaite pour travailler avec un café ☕️',
  },
]

/** The authors of the reviews. Those without a picture are shown with their initial. */
const authors = [
  ['Amina Rahman', 'woman-with-headscarf-medium'],
  ['Yusuf Demir', 'man-beard-light'],
  ['马小兰', 'woman-with-headscarf-light'],
  ['Siti Nurhaliza', 'woman-with-headscarf-medium-light'],
  ['Karim Benali', 'man-beard-medium'],
  ['خالد المنصوري', 'man-beard-medium-dark'],
  ['Hannah Cole', 'woman-curly-hair-light'],
  ['李明', ''],
  ['Budi Santoso', 'man-cook-medium'],
  ['فاطمة الزهراء', 'woman-with-headscarf-medium-dark'],
  ['Omar Farouk', 'man-dark'],
  ['Camille Dubois', ''],
].map(([nickname = '', face]) => ({ nickname, avatar: face ? `/pictures/person/${face}.jpg` : '' }))

export interface Review {
  id: number
  rid: number
  uid?: number
  nickname: string
  avatar: string
  score: number
  language: string
  texts: Partial<Record<string, string>>
  time: number
  pics: string[]
  answer?: string
  likes: number
  replies: { nickname: string; avatar: string; text: string }[]
}

const HOUR = 3_600_000

/** Popular restaurants have several pages of reviews, new ones have none. */
export const createSampleReviews = ({ rid, rating, pictures }: Restaurant): Review[] =>
  Array.from({ length: rating === '0.0' ? 0 : rid === 201 ? 46 : 3 + (rid % 9) }, (_, index) => {
    const { language, score, ...texts } = sampleTexts[(rid + index * 3) % sampleTexts.length]!
    return {
      id: rid * 1000 + index + 1,
      rid,
      ...authors[(rid * 5 + index * 7) % authors.length]!,
      score,
      language,
      texts,
      time: Date.now() - (index * index * 5 + (rid % 7) + 1) * HOUR,
      pics: index % 3 === 0 ? pictures.slice(0, 1 + (index % 4)) : [],
      answer: index === 1 ? 'Thank you for your visit, we hope to see you again soon!' : undefined,
      likes: (rid * 3 + index * 11) % 24,
      replies:
        index % 4 === 0
          ? [{ ...authors[(rid + index) % authors.length]!, text: 'Thanks, we will try it this Friday.' }]
          : [],
    }
  })
