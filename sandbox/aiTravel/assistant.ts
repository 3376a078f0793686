/*
 * Turns a traveller's question into a scripted answer in the caller's language. createAnswer reads
 * a place and a number of days from the text, merges them into the ConversationState it receives,
 * and then picks a reply: thanks, a request for a place, tours, restaurants or a day-by-day plan.
 * It changes that state in place, so the questions of a conversation must arrive in order and with
 * the same object. Plans combine a city's districts with restaurants and invented weather, and
 * createPlan can also be used without a conversation.
 */
import { matchesSearch } from '../../src/utils/text/search'
import { getDrawingUrl } from '../drawings'
import { places } from '../places'
import { createSampleRestaurants } from '../restaurants'
import { translate, parseTranslations, type TranslatedText } from '../texts'
import { isClosed, sampleTours, toTourRow } from '../tours'
import { plannableCities, type PlannableCity, type District } from './quarters'

/**
 * Created once when the module loads and shared by all answers, so code here must filter or copy
 * this list, not change it.
 */
const restaurants = createSampleRestaurants()

/** What the assistant has recognised in a conversation so far. */
export interface ConversationState {
  /** Key in `places`. */
  place?: string
  /**
   * Between 3 and 7 once a question names a length; cleared again when the place changes.
   */
  days?: number
  /** Indexes of the questions that the assistant has already asked. */
  asked: number[]
}

/**
 * The names in braces must match the keys that createAnswer passes along, because insertValues
 * replaces an unknown name with nothing.
 */
const MESSAGES = {
  where: parseTranslations(
    'I’d love to. Where would you like to go? Istanbul, Kuala Lumpur and Dubai I know day by day; for many other places I have tours. | بكل سرور. إلى أين تودّون السفر؟ أعرف إسطنبول وكوالالمبور ودبي يوماً بيوم، ولديّ جولات في أماكن كثيرة أخرى. | 很乐意。您想去哪里？伊斯坦布尔、吉隆坡和迪拜我可以逐日安排，其他许多地方也有跟团游。',
  ),
  both: parseTranslations(
    'How lovely! These halal tours have places left. Or I plan the days for you. | اختيار جميل! في هذه الجولات الحلال أماكن متاحة. أو أخطط لكم الأيام بنفسي. | 太好了！这些清真跟团游还有名额。或者由我为您逐日安排。',
  ),
  plan: parseTranslations(
    'Here are {days} calm days, with halal tables and places to pray on the way. | إليكم {days} أيام هادئة، مع مطاعم حلال وأماكن للصلاة على الطريق. | 为您安排了{days}天从容的行程，沿途有清真餐厅和礼拜场所。',
  ),
  tours: parseTranslations(
    'For {place} I have these tours, all with halal meals. | لديّ هذه الجولات إلى {place}، وكلها بوجبات حلال. | 去{place}有这些跟团游，全部含清真餐。',
  ),
  tables: parseTranslations(
    'People who live there eat here, and all of it is halal. | هنا يأكل أهل المدينة، وكل شيء حلال. | 当地人爱去的餐厅，全部清真。',
  ),
  thanks: parseTranslations(
    'You are welcome. May your journey be easy! | على الرحب والسعة. رحلة ميسّرة! | 不客气。祝您一路平安！',
  ),
}

/**
 * ConversationState.asked stores positions in this list, so a position is the identity of a
 * question.
 */
const QUESTIONS = [
  'Where will you stay? | أين ستقيمون؟ | 您会住在哪里？',
  'How old are the children? | كم أعمار الأطفال؟ | 孩子们多大了？',
  'What is your budget per day? | كم ميزانيتكم في اليوم؟ | 每天预算多少？',
  'In which month do you travel? | في أي شهر تسافرون؟ | 您几月份出行？',
  'Do you like museums or markets more? | هل تفضّلون المتاحف أم الأسواق؟ | 更喜欢博物馆还是市集？',
].map(parseTranslations)

const WEATHER = [
  parseTranslations('Sunny | مشمس | 晴'),
  parseTranslations('Some clouds | غائم جزئياً | 多云'),
  parseTranslations('Sunny | مشمس | 晴'),
  parseTranslations('Light rain | مطر خفيف | 小雨'),
]
/** Typical temperature by city. */
const TEMPERATURES: Record<string, number> = { istanbul: 20, kl: 31, dubai: 33 }

/** Exchange rates to yuan, the only currency of this service. */
const RATES_TO_YUAN: Record<string, number> = { CNY: 1, USD: 7.1, MYR: 1.6, AED: 1.95 }

const DAYS_BY_WORD: Record<string, number> = {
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

/**
 * Zero is kept as "0"; only null and undefined become an empty string.
 */
const insertValues = (text: string, values: Record<string, string | number>) =>
  text.replace(/\{(\w+)\}/g, (_, name: string) => String(values[name] ?? ''))

/**
 * Returns the length of the trip that this question names, or undefined if it names none. Digits
 * win over number words.
 */
function findDays(question: string) {
  const digits = /(\d+)\s*-?\s*(?:days?|nights?|天|日|أيام|يوم)/i.exec(question)?.[1]
  // Latin words need word boundaries and a nearby "days" or "in", or "a" or "one" before them: "A
  // week in Dubai" gives 7. Arabic and Chinese words are matched without boundaries, because \b
  // only knows ASCII letters. If several words fit, the order of the table decides, not their
  // order in the question.
  const word = Object.keys(DAYS_BY_WORD).find(word =>
    new RegExp(
      /[a-z]/.test(word) ? `\\b${word}\\b.{0,12}\\b(days|in)\\b|\\b(a|one) ${word}\\b` : `${word}.{0,3}(天|أيام|في|$)`,
      'i',
    ).test(question),
  )
  const days = digits ? Number(digits) : word && DAYS_BY_WORD[word]
  // Limits the length to 3 to 7 days, so "2 nights" gives 3 and "10 days" gives 7. A zero counts
  // as no length at all.
  return days ? Math.min(7, Math.max(3, days)) : undefined
}

/**
 * Compares the question with the name in every language, whatever the caller's language is. If it
 * mentions two places, the one that comes first in `places` wins.
 */
const findPlace = (question: string) =>
  [...places].find(([, { name }]) => Object.values(name).some(word => matchesSearch(question, word)))?.[0]

function getTours(place: string, language: string, toUrl: (path: string) => string) {
  const { name, sights } = places.get(place)!
  // Needs an entry for each category that a listed tour can have, since the lookup below assumes
  // that one exists.
  const LABELS: Record<string, TranslatedText> = {
    BGT: parseTranslations('Group tour | جولة جماعية | 跟团'),
    FAM: parseTranslations('Family | عائلات | 亲子'),
    IND: parseTranslations('Private | خاصة | 私家团'),
    LGT: parseTranslations('Easy pace | على مهل | 轻松游'),
  }
  // Stops are compared by identity, so tours must refer to the same objects that `places` holds.
  // The limit of five applies after filtering, so closed or unpriced tours take up no slot.
  return sampleTours
    .filter(tour => tour.stops.includes(places.get(place)!) && tour.price > 0 && !isClosed(tour))
    .slice(0, 5)
    .map((tour, index) => {
      const { title, subtitle, productCode, languages } = toTourRow(tour, language, false)
      // Converts to yuan and rounds to tens: 129 USD is 915.9 and becomes 920. A missing amount
      // stays undefined, and the tour's currency must have a rate.
      const inYuan = (amount?: number) => amount && Math.round((amount * RATES_TO_YUAN[tour.currency]!) / 10) * 10
      return {
        id: tour.id,
        productCode,
        productType: 'TOUR',
        productTypeLabel: translate(LABELS[tour.category]!, language),
        name: title,
        subtitle: insertValues(
          translate(
            parseTranslations('{days} days, {nights} nights | {days} أيام و{nights} ليالٍ | {days}天{nights}晚'),
            language,
          ),
          {
            days: tour.days,
            nights: tour.days - 1,
          },
        ),
        imageUrl: toUrl(
          tour.stops.length > 1
            ? getDrawingUrl(`views/${tour.stops.at(-1)!.drawing}`)
            : `/pictures/album/${tour.stops[0]!.drawing}~${index * 2}~600x420.jpg`,
        ),
        rating: 4.5 + (tour.id % 5) / 10,
        location: translate(name, language),
        description: subtitle,
        highlights: sights.map(({ name }) => translate(name, language)),
        languages,
        price: inYuan(tour.price),
        originalPrice: inYuan(tour.originalPrice),
      }
    })
}

/**
 * Returns at most four restaurants. Those without a description are left out because the text is
 * translated without a further check.
 */
function getRestaurants(city: PlannableCity, language: string) {
  return restaurants
    .filter(restaurant => restaurant.city.id === city.cityId && restaurant.description)
    .slice(0, 4)
    .map(({ rid, name, description, address }) => ({
      id: rid,
      name,
      description: translate(description!, language),
      address,
    }))
}

function createItinerary(city: PlannableCity, days: number, language: string, toUrl: (path: string) => string) {
  const { name } = places.get(city.key)!
  const cityRestaurants = getRestaurants(city, language)
  // One district per day, in the order of the list. A city therefore needs as many districts as
  // the longest plan has days, or the itinerary ends before totalDays.
  const spots = city.districts.slice(0, days)
  // Depends only on the city and the day, so the same plan shows the same weather each time.
  // Offsets run -1, +2, 0, +3, +1 and then repeat: Istanbul with its base of 20 starts at 19, 22
  // and 20 °C.
  const getWeather = (index: number) => ({
    weather: translate(WEATHER[index % WEATHER.length]!, language),
    temperature: `${TEMPERATURES[city.key]! + ((index * 3) % 5) - 1} °C`,
  })
  // Plans start two weeks from now, so their dates move with the clock while the rest of the
  // content stays the same.
  const start = new Date(Date.now() + 14 * 86_400_000)
  // Calendar and digits are fixed because some Arabic locales would otherwise use their own.
  const formatDate = (index: number) =>
    new Date(start.getTime() + index * 86_400_000).toLocaleDateString(language, {
      weekday: 'short',
      day: 'numeric',
      month: 'short',
      calendar: 'gregory',
      numberingSystem: 'latn',
    })
  const things = ({ activities: things }: District) => things.map(thing => translate(thing, language))
  return {
    title: insertValues(
      translate(parseTranslations('{place} without hurry | {place} على مهل | 慢游{place}'), language),
      { place: translate(name, language) },
    ),
    route: { destination: translate(name, language), totalDays: days, budget: days * 650 },
    spots: spots.map((quarter, index) => ({
      name: translate(quarter.name, language),
      location: { latitude: quarter.latitude, longitude: quarter.longitude },
      dayRange: [index + 1],
      weatherInfo: getWeather(index),
      imageUrl: toUrl(quarter.picture),
      destination: translate(quarter.districtName, language),
      activities: things(quarter).map(title => ({ title })),
    })),
    days: spots.map((quarter, index) => {
      // Starts over when there are more days than restaurants: with four, day 5 gets the first one
      // again. The city needs at least one, since an empty list gives undefined here and reading
      // its name would throw.
      const restaurant = cityRestaurants[index % cityRestaurants.length]!
      // The first activity is the morning entry, named after the quarter with the activity as its
      // description. Any later one is set at 14:30 under its own name.
      return {
        day: index + 1,
        date: formatDate(index),
        activities: [
          ...things(quarter).map((thing, n) => ({
            time: n ? '14:30' : '09:30',
            name: n ? thing : translate(quarter.name, language),
            description: n ? undefined : thing,
            location: n ? undefined : translate(quarter.districtName, language),
          })),
          { time: '19:00', name: restaurant.name, description: restaurant.description, location: restaurant.address },
        ],
      }
    }),
  }
}

/**
 * The id consists of city and length, such as plan-dubai-7, so equal requests share an id, even
 * across conversations or languages.
 */
export function createPlan(city: PlannableCity, days: number, language: string, toUrl: (path: string) => string) {
  const itinerary = createItinerary(city, days, language, toUrl)
  return {
    planId: `plan-${city.key}-${days}`,
    planType: 'AI',
    name: itinerary.title,
    summary: translate(
      parseTranslations(
        'One quarter a day, with time for prayer and for tea. Made for children, too. | حيّ واحد كل يوم، مع وقت للصلاة ولكوب من الشاي. ويناسب الأطفال أيضاً. | 每天一个街区，留出礼拜和喝茶的时间，也适合孩子。',
      ),
      language,
    ),
    duration: insertValues(translate(parseTranslations('{days} days | {days} أيام | {days}天'), language), { days }),
    highlightSpots: itinerary.spots.slice(0, 4).map(({ name }) => name),
    itinerary,
    halalRestaurants: getRestaurants(city, language),
    hasHalalOptions: true,
    hasWeather: true,
    mapPoints: itinerary.spots.map(({ name, location, dayRange }) => ({ name, ...location, day: dayRange[0] })),
    destination: itinerary.route.destination,
    cityId: city.cityId,
  }
}

/** Returns the next follow-up questions, until all have been asked. */
function getFollowUpQuestions(state: ConversationState, language: string) {
  // Gives up to three questions at a time. With five in the list, the first call returns three,
  // the second two, and later ones undefined.
  const remaining = QUESTIONS.map((_, index) => index).filter(index => !state.asked.includes(index))
  const chosen = remaining.slice(0, 3)
  state.asked.push(...chosen)
  return chosen.length ? chosen.map(index => translate(QUESTIONS[index]!, language)) : undefined
}

/** Answers one question of a conversation. `toUrl` returns the absolute URL of a picture. */
export function createAnswer(
  prompt: string,
  state: ConversationState,
  language: string,
  toUrl: (path: string) => string,
): Record<string, unknown> {
  const toText = (text: TranslatedText, values = {}) => insertValues(translate(text, language), values)
  // Drops the quoted question that the prompt may begin with, so its words are not mistaken for a
  // place or a number of days.
  const question = prompt.replace(/^\[Answering: .*\]\n\n/, '')
  const newPlace = findPlace(question)
  const days = findDays(question)
  // Must run before the new place is stored, or the two would never differ. After six days in
  // Istanbul, "And Dubai?" falls back to the default length instead of keeping six.
  if (newPlace && newPlace !== state.place) state.days = undefined
  state.place = newPlace ?? state.place
  state.days = days ?? state.days
  const { place } = state

  // Checked after the state is updated, so a place named in a thank-you message is still
  // remembered for the next question.
  if (/^\W*(thank|thanks|شكر|谢)/i.test(question)) return { guidanceMessage: toText(MESSAGES.thanks) }
  if (!place)
    return { guidanceMessage: toText(MESSAGES.where), suggestedQuestions: getFollowUpQuestions(state, language) }

  const city = plannableCities.find(({ key }) => key === place)
  const products = getTours(place, language, toUrl)
  // Without a fitting tour this is the number 0 instead of an object, so readers must test whether
  // it is truthy.
  const tourRecommendations = products.length && {
    title: toText(parseTranslations('Guided tours | جولات مع مرشد | 跟团游')),
    subtitle: toText(parseTranslations('{count} to choose from | {count} للاختيار | {count}个可选'), {
      count: products.length,
    }),
    selectionHint: toText(
      parseTranslations('Tap a tour to see all of it | اضغط على جولة لعرض تفاصيلها | 点按行程查看详情'),
    ),
    products,
  }
  // The place is known but has no districts to plan with, so tours are the only offer.
  if (!city)
    return {
      guidanceMessage: toText(MESSAGES.tours, { place: toText(places.get(place)!.name) }),
      tourRecommendations,
      itineraryIntent: 'TOUR',
    }
  // Looks at the days of this question, not the remembered ones. "Plan four days, we love good
  // food" therefore gets a plan, while a later "Where can we eat?" gets restaurants.
  if (!days && /restaurant|\beat\b|food|dinner|lunch|مطعم|مطاعم|نأكل|طعام|餐|吃/i.test(question))
    return { guidanceMessage: toText(MESSAGES.tables), recommendedRestaurants: getRestaurants(city, language) }

  const plan = createPlan(city, state.days ?? 4, language, toUrl)
  // Only this question counts: days remembered from earlier set the length of the plan, but don't
  // hide the tours.
  const wantsPlan = days !== undefined || /\bplan\b|خطط|安排|规划/i.test(question)
  return {
    guidanceMessage: toText(wantsPlan ? MESSAGES.plan : MESSAGES.both, { days: state.days ?? 4 }),
    itineraryIntent: 'PLAN',
    // a request for a plan returns only the plan
    ...(!wantsPlan && { tourRecommendations }),
    aiPlan: {
      available: true,
      title: toText(parseTranslations('Your own plan | خطة خاصة بكم | 专属行程')),
      subtitle: plan.duration,
      selectionHint: toText(
        parseTranslations(
          'Tap the plan to see it on the map | اضغط على الخطة لعرضها على الخريطة | 点按行程在地图上查看',
        ),
      ),
      plans: [plan],
    },
    recommendedRestaurants: plan.halalRestaurants,
    suggestedQuestions: getFollowUpQuestions(state, language),
  }
}
