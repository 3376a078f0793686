/*
 * Answers for restaurants and what users do with them: searching, favourites, check-ins, proposals
 * and reviews. The restaurants and these collections are set up when the feature is created and
 * changed in place by later calls, while points and profiles belong to `world`. Lists of
 * restaurants and reviews are filtered, sometimes sorted and cut to a page before `summary` or
 * `reviewRecord` turns what is left into rows. Proposals stay apart from the listed restaurants,
 * and only the user who made one can open its details.
 */
import type { ProposedRestaurant, RestaurantDetail, RestaurantSummary } from '../../src/api/restaurant'
import type { ReviewRecord } from '../../src/api/restaurantReview'
import { matchesSearch } from '../../src/utils/text/search'
import { cities, distance } from '../cities'
import { refuse, type Call } from '../protocol'
import { categoryTree, sampleRestaurants, type Restaurant } from '../restaurants'
import { sampleReviews, type Review } from '../reviews'
import { say } from '../texts'
import { open, pageOf, type Feature } from '../world'

const POINTS = 10

/** Returns the primary subtag of a language. */
const short = (language: string) => language.split('-')[0]!

const restaurant: Feature = world => {
  const restaurants = sampleRestaurants()
  // Has an entry for each listed restaurant, even one without reviews, which is why
  // `restaurant/review/add` can use the result of `get` without a check.
  const reviews = new Map(restaurants.map(place => [place.rid, sampleReviews(place)]))
  /** "uid:rid", in the order in which they were added. */
  const favourites = new Set([201, 205, 210, 218, 220, 301, 303, 304, 402, 501, 503].map(rid => `1:${rid}`))
  // The colon belongs to the prefix: without it, user 1 would also get the favourites of user 12.
  const keptBy = (uid?: number) => [...favourites].filter(key => key.startsWith(`${uid}:`))
  const checkins = new Set<string>()
  const proposed: (ProposedRestaurant & { uid: number; pictures?: string[] })[] = [
    { uid: 1, rid: 9001, name: 'Warung Mak Som', image: '/pictures/food/curry-rice-9001.jpg', address: '5 Jalan Semarak, Kuala Lumpur', tags: [], status: 'PENDING' },
    ...Array.from({ length: 13 }, (_, n) => {
      // Takes every second restaurant, from index 0 to 24, so the samples must hold at least 25.
      // Those with n = 3 and n = 8, rids 9005 and 9010, are pending. `summary` runs here while the
      // feature is still being set up: it needs `favourites` from above, and gets no call because
      // `place` below is not initialised yet.
      const place = restaurants[n * 2]!
      return { ...summary(place, undefined, 'en'), uid: 1, rid: 9002 + n, status: n % 5 === 3 ? 'PENDING' : 'APPROVED' }
    }),
  ]

  const one = (rid: unknown): Restaurant => restaurants.find(place => place.rid === Number(rid)) ?? refuse('This restaurant is not listed any more')
  const place = ({ query, body }: Call) => {
    // Values in the body win over those in the query. A position counts only when both parts are
    // given; a numeric 0 is taken as absent, while the text "0" is not.
    const { latitude, longitude } = { ...query, ...body }
    return latitude && longitude ? { latitude: Number(latitude), longitude: Number(longitude) } : undefined
  }
  // `uid`, `texts` and the other fields named here are taken out so that the spread does not send
  // them along in their stored form.
  const reviewRecord = ({ texts, time, answer, replies, uid: _uid, ...review }: Review, language: string): ReviewRecord => {
    // Falls back to English when the review has no text in the reader's language. A review with
    // only Arabic text, read in French, gets `en` and an empty target.
    const targetLang = texts[short(language)] ? short(language) : 'en'
    return {
      ...review,
      comment: { source: texts[review.language], target: texts[targetLang] ?? '' },
      targetLang,
      createTime: time,
      merchantReplyContent: answer,
      comments: replies.length,
      hasReply: replies.length > 0,
      hasFollowup: false,
    }
  }
  const found = (id: unknown): Review => [...reviews.values()].flat().find(review => review.id === Number(id)) ?? refuse('This review is gone')

  /** Omits about half of the fields for restaurants with little information. */
  function summary(of: Restaurant, call: Call | undefined, language = call?.language ?? 'en'): RestaurantSummary {
    const here = call && place(call)
    return {
      rid: of.rid,
      image: of.pictures[0],
      name: of.name,
      localName: of.localName === of.name ? undefined : of.localName,
      address: of.address,
      distance: here ? distance(here, of).toFixed(1) : '',
      distanceUnit: 'km',
      rating: Number(of.rating) ? of.rating : undefined,
      averagePrice: of.price || undefined,
      priceSymbol: of.city.currency,
      isFavorite: favourites.has(`${call?.uid}:${of.rid}`),
      isNew: of.isNew,
      tags: of.tags.map(tag => say(tag, language)),
    }
  }

  const search = ({ query }: Call) => {
    const typed = (query.keyword ?? '').trim()
    // `filter` returns a new array, so callers may sort the result in place without disturbing
    // `restaurants`.
    return restaurants.filter(
      ({ city, category, name, localName, address, tags }) =>
        (!query.cityId || city.id === Number(query.cityId)) &&
        (!query.cateId || category === Number(query.cateId)) &&
        matchesSearch([name, localName, address, ...tags.flatMap(tag => Object.values(tag))].join('\n'), typed),
    )
  }
  // Keyed by the `sortType` of the query. An unknown or absent type finds no entry, and
  // `restaurant/list` then keeps the listed order. Each entry takes the call first, so the
  // position is read once and not for each comparison.
  const SORTS: Record<string, (call: Call) => (a: Restaurant, b: Restaurant) => number> = {
    2: call => {
      const here = place(call)
      // Without a position all restaurants compare as equal, and the stable sort leaves them as
      // they were.
      return (a, b) => (here ? distance(here, a) - distance(here, b) : 0)
    },
    3: () => (a, b) => (reviews.get(b.rid)?.length ?? 0) - (reviews.get(a.rid)?.length ?? 0),
    4: () => (a, b) => Number(b.rating) - Number(a.rating),
  }

  return {
    'GET restaurant/city/list': open(({ query, language }) =>
      cities
        .filter(city => !query.countryCode || city.country === query.countryCode)
        .map(city => ({
          cityId: city.id,
          name: say(city.name, language),
          localName: city.local,
          latitude: city.latitude,
          longitude: city.longitude,
          countryCode: city.country,
        })),
    ),
    'GET restaurant/city/location': open(call => {
      const here = place(call) ?? refuse('No position')
      // Sorts a copy, since `cities` is shared with other modules and `sort` works in place.
      const [city] = [...cities].sort((a, b) => distance(here, a) - distance(here, b))
      return {
        cityId: city!.id,
        userLangCityName: say(city!.name, call.language),
        localCityName: city!.local,
        countryCode: city!.country,
        latitude: city!.latitude,
        longitude: city!.longitude,
      }
    }),
    'GET restaurant/category': open(({ language }) => categoryTree(language)),

    'GET restaurant/list': open(call => {
      const sort = SORTS[call.query.sortType ?? '']
      const rows = search(call)
      return pageOf(sort ? rows.sort(sort(call)) : rows, call).list.map(row => summary(row, call))
    }),
    'GET restaurant/recommends': call => {
      // A fixed mixture instead of a random one, so that the pages of separate calls fit together:
      // rid 201 gives 6231 % 17 = 9 and rid 202 gives 6, so 202 comes first.
      const rows = search(call).sort((a, b) => ((a.rid * 31) % 17) - ((b.rid * 31) % 17))
      // a page after the last one starts again from the beginning, so that there are always recommendations
      const page = pageOf(rows, call)
      return (page.list.length ? page.list : rows.slice(0, page.limit)).map(row => summary(row, call))
    },
    'GET restaurant/special/recommend': open(call => {
      // `true` counts as 1 and `false` as 0, which puts new restaurants first and keeps the listed
      // order within both groups.
      const byNew = (a: Restaurant, b: Restaurant) => Number(b.isNew) - Number(a.isNew)
      const rows = search(call).sort(call.query.recommendType === 'new_shop' ? byNew : SORTS[4]!(call))
      return pageOf(rows, call).list.map(row => summary(row, call))
    }),

    'GET restaurant/info': (call): RestaurantDetail => {
      // Looked up first because proposals are not among `restaurants`, so `one` would refuse them.
      // For another user's proposal the search goes on to `one` and ends in that refusal.
      const mine = proposed.find(({ rid, uid }) => rid === Number(call.query.rid) && uid === call.uid)
      if (mine) {
        const { rid, name, address, tags, pictures = [] } = mine
        return { rid, name: { target: name }, address: { target: address }, tags, sliderImage: pictures, phoneNumberList: [], businessHourList: [] }
      }
      const of = one(call.query.rid)
      const said = reviews.get(of.rid) ?? []
      // Left out because the details carry the same values in another form, as `sliderImage` and
      // `name.source`.
      const { image: _image, localName: _localName, ...shown } = summary(of, call)
      return {
        ...shown,
        name: { target: of.name, source: of.localName },
        address: { target: of.address, source: of.address },
        sliderImage: of.pictures,
        phoneNumberList: of.phones,
        description: of.description && say(of.description, call.language),
        businessHourList: of.hours,
        timeZone: of.city.timeZone,
        businessStatus: of.hours.length ? isOpen(of) : undefined,
        latitude: of.latitude,
        longitude: of.longitude,
        commentCount: said.length,
        positiveRate: percent(said.filter(isGood).length, said.length),
      }
    },

    'POST restaurant/favorite': ({ uid, body }) => {
      // `one` refuses an unlisted restaurant before anything is stored, and its numeric `rid`
      // gives the key the same form that `summary` looks for.
      const key = `${uid}:${one(body.rid).rid}`
      // A set keeps the old position of an entry that is added again. Deleting it first moves it
      // to the end, and the reversed favourites list then shows it at the top.
      favourites.delete(key)
      if (body.favorite) favourites.add(key)
      // The profile holds its own copy of this number, so it has to be set after each change to
      // the favourites.
      world.person(uid)!.record.collectCount = keptBy(uid).length
      return true
    },
    'GET restaurant/favorite/list': call => {
      const page = pageOf(keptBy(call.uid).reverse(), call)
      return { ...page, list: page.list.map(key => summary(one(key.split(':')[1]), call)) }
    },

    'GET restaurant/checkin/status': ({ uid, query }) => ({ isCheckedIn: checkins.has(`${uid}:${query.rid}`) }),
    'POST restaurant/checkin': ({ uid, body }) => {
      checkins.add(`${uid}:${one(body.rid).rid}`)
      return { integralReward: POINTS, totalIntegral: world.book(uid, 'integral', POINTS, 'A restaurant visited | زيارة مطعم | 餐厅打卡') }
    },

    'POST restaurant/add/v1': ({ uid, body }) => {
      if ([...restaurants, ...proposed].some(({ name }) => name.toLowerCase() === String(body.name).trim().toLowerCase())) refuse('This restaurant already exists!', 50002)
      // Proposals are not removed, so the growing length keeps the ids distinct: with the 14
      // samples in place, the first new one gets 9114.
      const rid = 9100 + proposed.length
      proposed.unshift({ uid: uid!, rid, name: body.name, address: body.address, tags: [], status: 'PENDING' })
      return rid
    },
    'POST restaurant/upload/images': ({ body, files }) => {
      const added = world.keep(files.files)
      // The rid may belong to a listed restaurant or to a proposal. A listed one gets the picture
      // at the end, so an existing first picture stays its image in lists, while a proposal shows
      // the newest upload as its image.
      const known = restaurants.find(({ rid }) => rid === Number(body.rid))
      known?.pictures.push(added)
      const mine = proposed.find(({ rid }) => rid === Number(body.rid))
      if (mine) Object.assign(mine, { image: added, pictures: [...(mine.pictures ?? []), added] })
      return added
    },
    'GET restaurant/audit/list': call => {
      const { list, totalPage } = pageOf(
        proposed.filter(({ uid }) => uid === call.uid),
        call,
      )
      return { list, totalPage }
    },

    'GET restaurant/review/list': call => {
      const { rid, filterType } = call.query
      // `positive` keeps the good reviews and `all` keeps everything; any other value, or none,
      // keeps those that are not good.
      const rows = (reviews.get(Number(rid)) ?? []).filter(review => filterType === 'all' || isGood(review) === (filterType === 'positive'))
      return pageOf(rows, call).list.map(review => reviewRecord(review, call.language))
    },
    'GET restaurant/review/stats': ({ query }) => {
      const rows = reviews.get(Number(query.rid)) ?? []
      const good = rows.filter(isGood).length
      // Doubling, rounding and halving gives steps of a half: a mean of 4.3 becomes 8.6, then 9,
      // then 4.5. Without reviews the score is 0 instead of NaN.
      return {
        overallScore: rows.length ? Math.round((rows.reduce((sum, { score }) => sum + score, 0) / rows.length) * 2) / 2 : 0,
        goodReviewRate: percent(good, rows.length),
        totalReviews: rows.length,
        positiveReviews: good,
        negativeReviews: rows.length - good,
      }
    },
    'GET restaurant/review/translate': ({ query }) => {
      const { texts, language } = found(query.reviewId)
      const targetLang = short(query.language ?? '')
      // Refuses where `reviewRecord` would fall back to English, since the reader asked for this
      // one language. Without a language the key is empty and the request is refused as well.
      const target = texts[targetLang] ?? refuse('This review cannot be translated into your language yet')
      return { comment: { source: texts[language], target }, targetLang, language }
    },
    'GET restaurant/review/replay/list': ({ query }) => found(query.reviewId).replies.map(({ nickname, avatar, text }) => ({ nickname, avatar, comment: { source: text } })),
    'POST restaurant/review/like': ({ body }) => {
      found(body.commentId).likes++
      return true
    },
    'POST restaurant/review/add': ({ uid, body, language }) => {
      const { nickname = 'Guest', avatar = '' } = world.person(uid)!.record
      // Type 2 is a reply to the review in `parentId`; everything else is a new review of a
      // restaurant.
      if (body.type === 2) {
        const { replies } = found(body.parentId)
        replies.push({ nickname, avatar, text: body.content })
        // Replies are stored without an id, so one is made up from the position: the second reply
        // to review 201905 returns 20190502.
        return Number(body.parentId) * 100 + replies.length
      }
      const of = one(body.rid)
      const rows = reviews.get(of.rid)!
      // With 5 reviews present, restaurant 201 gives 201905. The length has to be read before the
      // new review is added below.
      const id = of.rid * 1000 + 900 + rows.length
      const spoken = short(language)
      rows.unshift({
        id,
        rid: of.rid,
        uid,
        nickname,
        avatar,
        score: body.score,
        language: spoken,
        texts: { [spoken]: body.content },
        time: Date.now(),
        pics: [],
        likes: 0,
        replies: [],
      })
      return id
    },
    'POST restaurant/review/upload/images': ({ body, files }) => {
      // `rid` is the id of a review here, such as `restaurant/review/add` returns, and not that of
      // a restaurant. `found` runs first, so nothing is kept for an unknown review.
      found(body.rid).pics.push(world.keep(files.files))
      return null
    },
  }
}

const isGood = ({ score }: Review) => score > 3
/**
 * Guards against dividing by zero: no reviews give 0 percent.
 */
const percent = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)

function isOpen({ hours, city }: Restaurant) {
  // Two-digit hours and minutes on a 24-hour clock sort as text in the order of time, so plain
  // comparison works if the spans are written alike. The city's own time zone is used, not the
  // server's. With "10:00 - 22:00", 21:59 is open and 22:00 is closed.
  const now = new Date().toLocaleTimeString('en-GB', { timeZone: city.timeZone, hour: '2-digit', minute: '2-digit' })
  return hours.some(span => {
    const [from = '', to = ''] = span.split(' - ')
    return from <= now && now < to
  })
}

export default restaurant
