/*
 * Answers the restaurant requests from sample data held in memory: search, details, favourites,
 * check-ins, proposals and reviews. The collections are created once when the feature starts; the
 * POST handlers change them and the GET handlers read them, so a change shows in the next answer.
 * Lists are filtered and sorted as full records and cut to a page, and just that page is turned
 * into rows in the caller's language. Proposed restaurants stay in a list of their own, which the
 * search does not look at.
 */
import type { ProposedRestaurant, RestaurantDetail, RestaurantSummary } from '../../src/api/restaurant'
import type { RestaurantReview } from '../../src/api/restaurantReview'
import { matchesSearch } from '../../src/utils/text/search'
import { cities, getDistanceKm } from '../cities'
import { refuse, type Call } from '../protocol'
import { getRestaurantCategories, createSampleRestaurants, type Restaurant } from '../restaurants'
import { createSampleReviews, type Review } from '../reviews'
import { translate } from '../texts'
import { allowGuests, paginate, type Feature } from '../world'

const CHECK_IN_POINTS = 10

/** Returns the primary subtag of a language. */
const getSubtag = (language: string) => language.split('-')[0]!

const restaurant: Feature = world => {
  const restaurants = createSampleRestaurants()
  // Holds an array for each listed restaurant, even if it has no reviews. Adding a review relies
  // on that.
  const reviews = new Map(restaurants.map(place => [place.rid, createSampleReviews(place)]))
  /** The users' favourite restaurants as "uid:rid", in the order in which they were added. */
  const favourites = new Set([201, 205, 210, 218, 220, 301, 303, 304, 402, 501, 503].map(rid => `1:${rid}`))
  // The colon in the prefix keeps user 1 from getting the keys of user 12, such as "12:201". The
  // result is a new array, oldest favourite first, which callers may reorder.
  const getFavourites = (uid?: number) => [...favourites].filter(key => key.startsWith(`${uid}:`))
  // Visits as "uid:rid", the same form of key as for favourites.
  const checkins = new Set<string>()
  // Proposals of all users, with new ones put in front. Handlers that show them must compare the
  // uid.
  const proposed: (ProposedRestaurant & { uid: number; pictures?: string[] })[] = [
    {
      uid: 1,
      rid: 9001,
      name: 'Warung Mak Som',
      image: '/pictures/food/curry-rice-9001.jpg',
      address: '5 Jalan Semarak, Kuala Lumpur',
      tags: [],
      status: 'PENDING',
    },
    ...Array.from({ length: 13 }, (_, n) => {
      // Takes every second restaurant, up to index 24, so the sample needs at least 25 of them.
      // Without a call the row has no distance, and its tags are in English. The status is PENDING
      // for n = 3 and n = 8, which are the numbers 9005 and 9010.
      const place = restaurants[n * 2]!
      return {
        ...toRestaurantRow(place, undefined, 'en'),
        uid: 1,
        rid: 9002 + n,
        status: n % 5 === 3 ? 'PENDING' : 'APPROVED',
      }
    }),
  ]

  // Compares as numbers because a rid from the query or from a favourite key is text.
  const findRestaurant = (rid: unknown): Restaurant =>
    restaurants.find(place => place.rid === Number(rid)) ?? refuse('This restaurant is not listed any more')
  // Values in the body win over those in the query. Half a position counts as none.
  const getPosition = ({ query, body }: Call) => {
    const { latitude, longitude } = { ...query, ...body }
    return latitude && longitude ? { latitude: Number(latitude), longitude: Number(longitude) } : undefined
  }
  // Turns a stored review into what the app expects. The uid is taken out so that it is not sent
  // along, and the replies are reduced to their number.
  const reviewRecord = (
    { texts, time, answer, replies, uid: _uid, ...review }: Review,
    language: string,
  ): RestaurantReview => {
    // For "zh-CN" this looks for a "zh" text and falls back to English. If there is no English
    // text either, the target is empty and the reader still has the source.
    const targetLang = texts[getSubtag(language)] ? getSubtag(language) : 'en'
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
  // Searches the reviews of all restaurants, since the requests name a review without its
  // restaurant. It returns the stored object, so callers can change its likes, replies and
  // pictures directly.
  const findReview = (id: unknown): Review =>
    [...reviews.values()].flat().find(review => review.id === Number(id)) ?? refuse('This review is gone')

  /** Returns a restaurant for a list. If little is known about it, about half of the fields are missing. */
  function toRestaurantRow(
    restaurant: Restaurant,
    call: Call | undefined,
    language = call?.language ?? 'en',
  ): RestaurantSummary {
    const position = call && getPosition(call)
    // Facts without content become undefined instead of being sent: a rating of zero, a price of
    // 0, or a local name that equals the name.
    return {
      rid: restaurant.rid,
      image: restaurant.pictures[0],
      name: restaurant.name,
      localName: restaurant.localName === restaurant.name ? undefined : restaurant.localName,
      address: restaurant.address,
      distance: position ? getDistanceKm(position, restaurant).toFixed(1) : '',
      distanceUnit: 'km',
      rating: Number(restaurant.rating) ? restaurant.rating : undefined,
      averagePrice: restaurant.price || undefined,
      priceSymbol: restaurant.city.currency,
      isFavorite: favourites.has(`${call?.uid}:${restaurant.rid}`),
      isNew: restaurant.isNew,
      tags: restaurant.tags.map(tag => translate(tag, language)),
    }
  }

  // An absent or empty filter lets all restaurants through. The keyword is compared with the tags
  // in all their languages, so the user's language does not matter. The result is a new array,
  // which is why callers can sort it in place without disturbing the shared list.
  const searchRestaurants = ({ query }: Call) => {
    const typed = (query.keyword ?? '').trim()
    return restaurants.filter(
      ({ city, category, name, localName, address, tags }) =>
        (!query.cityId || city.id === Number(query.cityId)) &&
        (!query.cateId || category === Number(query.cateId)) &&
        matchesSearch([name, localName, address, ...tags.flatMap(tag => Object.values(tag))].join('\n'), typed),
    )
  }
  // Comparators by sortType. Each takes the call first, so the position is read once per request
  // and not once per comparison.
  const SORTS: Record<string, (call: Call) => (a: Restaurant, b: Restaurant) => number> = {
    2: call => {
      const position = getPosition(call)
      // Without a position all restaurants compare as equal, and the stable sort leaves them in
      // their order.
      return (a, b) => (position ? getDistanceKm(position, a) - getDistanceKm(position, b) : 0)
    },
    3: () => (a, b) => (reviews.get(b.rid)?.length ?? 0) - (reviews.get(a.rid)?.length ?? 0),
    4: () => (a, b) => Number(b.rating) - Number(a.rating),
  }

  return {
    'GET restaurant/city/list': allowGuests(({ query, language }) =>
      cities
        .filter(city => !query.countryCode || city.country === query.countryCode)
        .map(city => ({
          cityId: city.id,
          name: translate(city.name, language),
          localName: city.local,
          latitude: city.latitude,
          longitude: city.longitude,
          countryCode: city.country,
        })),
    ),
    'GET restaurant/city/location': allowGuests(call => {
      const position = getPosition(call) ?? refuse('No position')
      // Sorts a copy, because sorting the shared cities in place would change the order of the
      // city list for everyone.
      const [city] = [...cities].sort((a, b) => getDistanceKm(position, a) - getDistanceKm(position, b))
      return {
        cityId: city!.id,
        userLangCityName: translate(city!.name, call.language),
        localCityName: city!.local,
        countryCode: city!.country,
        latitude: city!.latitude,
        longitude: city!.longitude,
      }
    }),
    'GET restaurant/category': allowGuests(({ language }) => getRestaurantCategories(language)),

    'GET restaurant/list': allowGuests(call => {
      // An unknown or missing sortType gives no comparator, and the rows keep their order.
      const sort = SORTS[call.query.sortType ?? '']
      const rows = searchRestaurants(call)
      return paginate(sort ? rows.sort(sort(call)) : rows, call).list.map(row => toRestaurantRow(row, call))
    }),
    'GET restaurant/recommends': call => {
      // Mixes the restaurants in a fixed way. For rid 201, 6231 % 17 is 9, and for 202, 6262 % 17
      // is 6, so 202 comes first. A random order would change between requests and repeat
      // restaurants on later pages.
      const rows = searchRestaurants(call).sort((a, b) => ((a.rid * 31) % 17) - ((b.rid * 31) % 17))
      // a page after the last one starts again from the beginning, so that there are always recommendations
      const page = paginate(rows, call)
      return (page.list.length ? page.list : rows.slice(0, page.limit)).map(row => toRestaurantRow(row, call))
    },
    'GET restaurant/special/recommend': allowGuests(call => {
      // New restaurants come first; within both groups the order stays as it was.
      const compareByNew = (a: Restaurant, b: Restaurant) => Number(b.isNew) - Number(a.isNew)
      const rows = searchRestaurants(call).sort(
        call.query.recommendType === 'new_shop' ? compareByNew : SORTS[4]!(call),
      )
      return paginate(rows, call).list.map(row => toRestaurantRow(row, call))
    }),

    'GET restaurant/info': (call): RestaurantDetail => {
      // Looks at the caller's own proposals first. The number of someone else's proposal goes on
      // to findRestaurant, which knows just the listed restaurants.
      const proposal = proposed.find(({ rid, uid }) => rid === Number(call.query.rid) && uid === call.uid)
      if (proposal) {
        const { rid, name, address, tags, pictures = [] } = proposal
        return {
          rid,
          name: { target: name },
          address: { target: address },
          tags,
          sliderImage: pictures,
          phoneNumberList: [],
          businessHourList: [],
        }
      }
      const restaurant = findRestaurant(call.query.rid)
      const restaurantReviews = reviews.get(restaurant.rid) ?? []
      // Drops the two row fields that the details carry in another form, as sliderImage and as the
      // source of the name. The rest is spread first below, so that the objects for name and
      // address replace the plain texts.
      const { image: _image, localName: _localName, ...fields } = toRestaurantRow(restaurant, call)
      return {
        ...fields,
        name: { target: restaurant.name, source: restaurant.localName },
        address: { target: restaurant.address, source: restaurant.address },
        sliderImage: restaurant.pictures,
        phoneNumberList: restaurant.phones,
        description: restaurant.description && translate(restaurant.description, call.language),
        businessHourList: restaurant.hours,
        timeZone: restaurant.city.timeZone,
        businessStatus: restaurant.hours.length ? isOpen(restaurant) : undefined,
        latitude: restaurant.latitude,
        longitude: restaurant.longitude,
        commentCount: restaurantReviews.length,
        positiveRate: getPercentage(restaurantReviews.filter(isGood).length, restaurantReviews.length),
      }
    },

    'POST restaurant/favorite': ({ uid, body }) => {
      const key = `${uid}:${findRestaurant(body.rid).rid}`
      // Deleting first moves a favourite that is added again to the end, which makes it the
      // newest. When favorite is false, the deletion is all that happens.
      favourites.delete(key)
      if (body.favorite) favourites.add(key)
      // Counted anew from the set, so repeating a request cannot make the number drift.
      world.person(uid)!.record.collectCount = getFavourites(uid).length
      return true
    },
    'GET restaurant/favorite/list': call => {
      // Reversed to show the latest favourite first.
      const page = paginate(getFavourites(call.uid).reverse(), call)
      return { ...page, list: page.list.map(key => toRestaurantRow(findRestaurant(key.split(':')[1]), call)) }
    },

    'GET restaurant/checkin/status': ({ uid, query }) => ({ isCheckedIn: checkins.has(`${uid}:${query.rid}`) }),
    'POST restaurant/checkin': ({ uid, body }) => {
      checkins.add(`${uid}:${findRestaurant(body.rid).rid}`)
      return {
        integralReward: CHECK_IN_POINTS,
        totalIntegral: world.book(uid, 'integral', CHECK_IN_POINTS, 'A restaurant visited | زيارة مطعم | 餐厅打卡'),
      }
    },

    'POST restaurant/add/v1': ({ uid, body }) => {
      // Ignores case and the spaces around the typed name, and also covers proposals of other
      // users: " warung mak som " is refused because of the first sample.
      if (
        [...restaurants, ...proposed].some(({ name }) => name.toLowerCase() === String(body.name).trim().toLowerCase())
      )
        refuse('This restaurant already exists!', 50002)
      // Proposals are not removed, so the growing length gives a new number each time. With the 14
      // samples the first one is 9114.
      const rid = 9100 + proposed.length
      proposed.unshift({ uid: uid!, rid, name: body.name, address: body.address, tags: [], status: 'PENDING' })
      return rid
    },
    'POST restaurant/upload/images': ({ body, files }) => {
      const added = world.storeFile(files.files)
      // The rid may belong to a listed restaurant or to a proposal, so both lists are tried. A
      // listed restaurant gets the picture at the end and keeps its main one, while a proposal
      // shows the latest upload as its image.
      const known = restaurants.find(({ rid }) => rid === Number(body.rid))
      known?.pictures.push(added)
      const proposal = proposed.find(({ rid }) => rid === Number(body.rid))
      if (proposal) Object.assign(proposal, { image: added, pictures: [...(proposal.pictures ?? []), added] })
      return added
    },
    'GET restaurant/audit/list': call => {
      const { list, totalPage } = paginate(
        proposed.filter(({ uid }) => uid === call.uid),
        call,
      )
      return { list, totalPage }
    },

    'GET restaurant/review/list': call => {
      const { rid, filterType } = call.query
      // "all" keeps everything and "positive" the good reviews; any other value selects the rest.
      // A restaurant without an entry gives an empty list.
      const rows = (reviews.get(Number(rid)) ?? []).filter(
        review => filterType === 'all' || isGood(review) === (filterType === 'positive'),
      )
      return paginate(rows, call).list.map(review => reviewRecord(review, call.language))
    },
    'GET restaurant/review/stats': ({ query }) => {
      const rows = reviews.get(Number(query.rid)) ?? []
      const good = rows.filter(isGood).length
      // The average is rounded to half points: scores of 4, 5 and 4 average 4.33, doubled and
      // rounded this is 9, and halved 4.5. Without reviews the score is 0, which avoids a division
      // by zero.
      return {
        overallScore: rows.length
          ? Math.round((rows.reduce((sum, { score }) => sum + score, 0) / rows.length) * 2) / 2
          : 0,
        goodReviewRate: getPercentage(good, rows.length),
        totalReviews: rows.length,
        positiveReviews: good,
        negativeReviews: rows.length - good,
      }
    },
    'GET restaurant/review/translate': ({ query }) => {
      // Uses the language in the query, not that of the call. Unlike in the lists, a missing
      // translation is refused here and not replaced by English.
      const { texts, language } = findReview(query.reviewId)
      const targetLang = getSubtag(query.language ?? '')
      const target = texts[targetLang] ?? refuse('This review cannot be translated into your language yet')
      return { comment: { source: texts[language], target }, targetLang, language }
    },
    'GET restaurant/review/replay/list': ({ query }) =>
      findReview(query.reviewId).replies.map(({ nickname, avatar, text }) => ({
        nickname,
        avatar,
        comment: { source: text },
      })),
    'POST restaurant/review/like': ({ body }) => {
      findReview(body.commentId).likes++
      return true
    },
    'POST restaurant/review/add': ({ uid, body, language }) => {
      const { nickname = 'Guest', avatar = '' } = world.person(uid)!.record
      // Type 2 is a reply to the review in parentId. The returned number is built from the review
      // and the position of the reply: the first reply to review 201905 gives 20190501. It is not
      // stored with the reply.
      if (body.type === 2) {
        const { replies } = findReview(body.parentId)
        replies.push({ nickname, avatar, text: body.content })
        return Number(body.parentId) * 100 + replies.length
      }
      const restaurant = findRestaurant(body.rid)
      const rows = reviews.get(restaurant.rid)!
      // Reviews are not removed, so the length keeps the numbers apart. With five reviews,
      // restaurant 201 gives 201905.
      const id = restaurant.rid * 1000 + 900 + rows.length
      // The text is stored in the writer's language alone, so that language also decides who sees
      // it as translated.
      const reviewLanguage = getSubtag(language)
      rows.unshift({
        id,
        rid: restaurant.rid,
        uid,
        nickname,
        avatar,
        score: body.score,
        language: reviewLanguage,
        texts: { [reviewLanguage]: body.content },
        time: Date.now(),
        pics: [],
        likes: 0,
        replies: [],
      })
      return id
    },
    'POST restaurant/review/upload/images': ({ body, files }) => {
      // The rid in this body is used as the number of a review, not of a restaurant. Each call
      // adds one picture.
      findReview(body.rid).pics.push(world.storeFile(files.files))
      return null
    },
  }
}

/**
 * A score of 3 counts as negative. The filter, the statistics and the positive rate share this
 * limit and so agree.
 */
const isGood = ({ score }: Review) => score > 3
/**
 * Returns 0 when there is nothing to count, where the division would give NaN. Two of three gives
 * 67.
 */
const getPercentage = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)

/**
 * Compares times as text, which works because both sides are "HH:MM" with leading zeros in the
 * 24-hour clock. The time is that of the restaurant's city. The end is excluded: with "09:00 -
 * 22:00" it is closed at 22:00. No hours at all would give false, so the details ask just when
 * there are some.
 */
function isOpen({ hours, city }: Restaurant) {
  const now = new Date().toLocaleTimeString('en-GB', { timeZone: city.timeZone, hour: '2-digit', minute: '2-digit' })
  return hours.some(span => {
    const [from = '', to = ''] = span.split(' - ')
    return from <= now && now < to
  })
}

export default restaurant
