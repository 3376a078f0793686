import { matchesSearch } from '../../src/utils/text/search'
import { drawing } from '../drawings'
import { places } from '../places'
import { sampleRestaurants } from '../restaurants'
import { say, texts, type Texts } from '../texts'
import { isClosed, sampleTours, tourSummary } from '../tours'
import { knownCities, type KnownCity, type Quarter } from './quarters'

const restaurants = sampleRestaurants()

/** What the assistant has recognised in a conversation so far. */
export interface Understood {
  /** Key in `places`. */
  place?: string
  days?: number
  /** Indexes of the questions that the assistant has already asked. */
  asked: number[]
}

const SAYS = {
  where: texts(
    'I’d love to. Where would you like to go? Istanbul, Kuala Lumpur and Dubai I know day by day; for many other places I have tours. | بكل سرور. إلى أين تودّون السفر؟ أعرف إسطنبول وكوالالمبور ودبي يوماً بيوم، ولديّ جولات في أماكن كثيرة أخرى. | 很乐意。您想去哪里？伊斯坦布尔、吉隆坡和迪拜我可以逐日安排，其他许多地方也有跟团游。',
  ),
  both: texts(
    'How lovely! These halal tours have places left. Or I plan the days for you. | اختيار جميل! في هذه الجولات الحلال أماكن متاحة. أو أخطط لكم الأيام بنفسي. | 太好了！这些清真跟团游还有名额。或者由我为您逐日安排。',
  ),
  plan: texts(
    'Here are {days} calm days, with halal tables and places to pray on the way. | إليكم {days} أيام هادئة، مع مطاعم حلال وأماكن للصلاة على الطريق. | 为您安排了{days}天从容的行程，沿途有清真餐厅和礼拜场所。',
  ),
  tours: texts('For {place} I have these tours, all with halal meals. | لديّ هذه الجولات إلى {place}، وكلها بوجبات حلال. | 去{place}有这些跟团游，全部含清真餐。'),
  tables: texts('People who live there eat here, and all of it is halal. | هنا يأكل أهل المدينة، وكل شيء حلال. | 当地人爱去的餐厅，全部清真。'),
  thanks: texts('You are welcome. May your journey be easy! | على الرحب والسعة. رحلة ميسّرة! | 不客气。祝您一路平安！'),
}

const QUESTIONS = [
  'Where will you stay? | أين ستقيمون؟ | 您会住在哪里？',
  'How old are the children? | كم أعمار الأطفال؟ | 孩子们多大了？',
  'What is your budget per day? | كم ميزانيتكم في اليوم؟ | 每天预算多少？',
  'In which month do you travel? | في أي شهر تسافرون؟ | 您几月份出行？',
  'Do you like museums or markets more? | هل تفضّلون المتاحف أم الأسواق؟ | 更喜欢博物馆还是市集？',
].map(texts)

const WEATHER = [texts('Sunny | مشمس | 晴'), texts('Some clouds | غائم جزئياً | 多云'), texts('Sunny | مشمس | 晴'), texts('Light rain | مطر خفيف | 小雨')]
/** Typical temperature by city. */
const WARMTH: Record<string, number> = { istanbul: 20, kl: 31, dubai: 33 }

/** Exchange rates to yuan, the only currency of this service. */
const YUAN: Record<string, number> = { CNY: 1, USD: 7.1, MYR: 1.6, AED: 1.95 }

const NUMBERS: Record<string, number> = {
  three: 3,
  four: 4,
  five: 5,
  six: 6,
  seven: 7,
  ثلاثة: 3,
  أربعة: 4,
  خمسة: 5,
  ستة: 6,
  سبعة: 7,
  أسبوع: 7,
  三: 3,
  四: 4,
  五: 5,
  六: 6,
  七: 7,
  week: 7,
}

const fill = (text: string, values: Record<string, string | number>) => text.replace(/\{(\w+)\}/g, (_, name: string) => String(values[name] ?? ''))

function daysIn(question: string) {
  const written = /(\d+)\s*-?\s*(?:days?|nights?|天|日|أيام|يوم)/i.exec(question)?.[1]
  const word = Object.keys(NUMBERS).find(word =>
    new RegExp(/[a-z]/.test(word) ? `\\b${word}\\b.{0,12}\\b(days|in)\\b|\\b(a|one) ${word}\\b` : `${word}.{0,3}(天|أيام|في|$)`, 'i').test(question),
  )
  const days = written ? Number(written) : word && NUMBERS[word]
  return days ? Math.min(7, Math.max(3, days)) : undefined
}

const placeIn = (question: string) => [...places].find(([, { name }]) => Object.values(name).some(word => matchesSearch(question, word)))?.[0]

function tours(place: string, language: string, address: (path: string) => string) {
  const { name, sights } = places.get(place)!
  const LABELS: Record<string, Texts> = {
    BGT: texts('Group tour | جولة جماعية | 跟团'),
    FAM: texts('Family | عائلات | 亲子'),
    IND: texts('Private | خاصة | 私家团'),
    LGT: texts('Easy pace | على مهل | 轻松游'),
  }
  return sampleTours
    .filter(tour => tour.stops.includes(places.get(place)!) && tour.price > 0 && !isClosed(tour))
    .slice(0, 5)
    .map((tour, index) => {
      const { title, subtitle, productCode, languages } = tourSummary(tour, language, false)
      const inYuan = (amount?: number) => amount && Math.round((amount * YUAN[tour.currency]!) / 10) * 10
      return {
        id: tour.id,
        productCode,
        productType: 'TOUR',
        productTypeLabel: say(LABELS[tour.category]!, language),
        name: title,
        subtitle: fill(say(texts('{days} days, {nights} nights | {days} أيام و{nights} ليالٍ | {days}天{nights}晚'), language), { days: tour.days, nights: tour.days - 1 }),
        imageUrl: address(tour.stops.length > 1 ? drawing(`views/${tour.stops.at(-1)!.view}`) : `/pictures/album/${tour.stops[0]!.view}~${index * 2}~600x420.jpg`),
        rating: 4.5 + (tour.id % 5) / 10,
        location: say(name, language),
        description: subtitle,
        highlights: sights.map(({ name }) => say(name, language)),
        languages,
        price: inYuan(tour.price),
        originalPrice: inYuan(tour.originalPrice),
      }
    })
}

function tables(city: KnownCity, language: string) {
  return restaurants
    .filter(one => one.city.id === city.cityId && one.description)
    .slice(0, 4)
    .map(({ rid, name, description, address }) => ({ id: rid, name, description: say(description!, language), address }))
}

function itinerary(city: KnownCity, days: number, language: string, address: (path: string) => string) {
  const { name } = places.get(city.key)!
  const inTown = tables(city, language)
  const spots = city.quarters.slice(0, days)
  const weatherOf = (index: number) => ({ weather: say(WEATHER[index % WEATHER.length]!, language), temperature: `${WARMTH[city.key]! + ((index * 3) % 5) - 1} °C` })
  const start = new Date(Date.now() + 14 * 86_400_000)
  const dateOf = (index: number) =>
    new Date(start.getTime() + index * 86_400_000).toLocaleDateString(language, { weekday: 'short', day: 'numeric', month: 'short', calendar: 'gregory', numberingSystem: 'latn' })
  const things = ({ things }: Quarter) => things.map(thing => say(thing, language))
  return {
    title: fill(say(texts('{place} without hurry | {place} على مهل | 慢游{place}'), language), { place: say(name, language) }),
    route: { destination: say(name, language), totalDays: days, budget: days * 650 },
    spots: spots.map((quarter, index) => ({
      name: say(quarter.name, language),
      location: { latitude: quarter.latitude, longitude: quarter.longitude },
      dayRange: [index + 1],
      weatherInfo: weatherOf(index),
      imageUrl: address(quarter.picture),
      destination: say(quarter.where, language),
      activities: things(quarter).map(title => ({ title })),
    })),
    days: spots.map((quarter, index) => {
      const table = inTown[index % inTown.length]!
      return {
        day: index + 1,
        date: dateOf(index),
        activities: [
          ...things(quarter).map((thing, n) => ({
            time: n ? '14:30' : '09:30',
            name: n ? thing : say(quarter.name, language),
            description: n ? undefined : thing,
            location: n ? undefined : say(quarter.where, language),
          })),
          { time: '19:00', name: table.name, description: table.description, location: table.address },
        ],
      }
    }),
  }
}

export function plan(city: KnownCity, days: number, language: string, address: (path: string) => string) {
  const found = itinerary(city, days, language, address)
  return {
    planId: `plan-${city.key}-${days}`,
    planType: 'AI',
    name: found.title,
    summary: say(
      texts(
        'One quarter a day, with time for prayer and for tea. Made for children, too. | حيّ واحد كل يوم، مع وقت للصلاة ولكوب من الشاي. ويناسب الأطفال أيضاً. | 每天一个街区，留出礼拜和喝茶的时间，也适合孩子。',
      ),
      language,
    ),
    duration: fill(say(texts('{days} days | {days} أيام | {days}天'), language), { days }),
    highlightSpots: found.spots.slice(0, 4).map(({ name }) => name),
    itinerary: found,
    halalRestaurants: tables(city, language),
    hasHalalOptions: true,
    hasWeather: true,
    mapPoints: found.spots.map(({ name, location, dayRange }) => ({ name, ...location, day: dayRange[0] })),
    destination: found.route.destination,
    cityId: city.cityId,
  }
}

/** Returns the next follow-up questions, until all have been asked. */
function askBack(known: Understood, language: string) {
  const open = QUESTIONS.map((_, index) => index).filter(index => !known.asked.includes(index))
  const chosen = open.slice(0, 3)
  known.asked.push(...chosen)
  return chosen.length ? chosen.map(index => say(QUESTIONS[index]!, language)) : undefined
}

/** Answers one question of a conversation. `address` returns the absolute URL of a picture. */
export function answer(prompt: string, known: Understood, language: string, address: (path: string) => string): Record<string, unknown> {
  const speak = (text: Texts, values = {}) => fill(say(text, language), values)
  const question = prompt.replace(/^\[Answering: .*\]\n\n/, '')
  const named = placeIn(question)
  const days = daysIn(question)
  if (named && named !== known.place) known.days = undefined
  known.place = named ?? known.place
  known.days = days ?? known.days
  const { place } = known

  if (/^\W*(thank|thanks|شكر|谢)/i.test(question)) return { guidanceMessage: speak(SAYS.thanks) }
  if (!place) return { guidanceMessage: speak(SAYS.where), suggestedQuestions: askBack(known, language) }

  const city = knownCities.find(({ key }) => key === place)
  const products = tours(place, language, address)
  const tourRecommendations = products.length && {
    title: speak(texts('Guided tours | جولات مع مرشد | 跟团游')),
    subtitle: speak(texts('{count} to choose from | {count} للاختيار | {count}个可选'), { count: products.length }),
    selectionHint: speak(texts('Tap a tour to see all of it | اضغط على جولة لعرض تفاصيلها | 点按行程查看详情')),
    products,
  }
  if (!city) return { guidanceMessage: speak(SAYS.tours, { place: speak(places.get(place)!.name) }), tourRecommendations, itineraryIntent: 'TOUR' }
  if (!days && /restaurant|\beat\b|food|dinner|lunch|مطعم|مطاعم|نأكل|طعام|餐|吃/i.test(question))
    return { guidanceMessage: speak(SAYS.tables), recommendedRestaurants: tables(city, language) }

  const ready = plan(city, known.days ?? 4, language, address)
  const wantsPlan = days !== undefined || /\bplan\b|خطط|安排|规划/i.test(question)
  return {
    guidanceMessage: speak(wantsPlan ? SAYS.plan : SAYS.both, { days: known.days ?? 4 }),
    itineraryIntent: 'PLAN',
    // a request for a plan returns only the plan
    ...(!wantsPlan && { tourRecommendations }),
    aiPlan: {
      available: true,
      title: speak(texts('Your own plan | خطة خاصة بكم | 专属行程')),
      subtitle: ready.duration,
      selectionHint: speak(texts('Tap the plan to see it on the map | اضغط على الخطة لعرضها على الخريطة | 点按行程在地图上查看')),
      plans: [ready],
    },
    recommendedRestaurants: ready.halalRestaurants,
    suggestedQuestions: askBack(known, language),
  }
}
