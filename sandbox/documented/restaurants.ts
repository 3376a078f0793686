/*
 * Provides sample answers for restaurant lists and details, cities, check-ins and reviews. Two
 * rows, one full and one minimal, are reused across the lists, and a helper builds texts that
 * exist in two languages. Nested levels are filtered one by one: in the city tree `cityId` is
 * documented for the second level alone, so it is removed from the others unless sandboxFields
 * adds it. The routes that add a restaurant or a review answer with a bare number, which passes
 * the filter unchanged.
 */
import { ResponseVariants } from './responseVariants'

/**
 * The full row of several lists. Where it is spread with another `name`, that name has to follow
 * the spread, or this one would win; the replacement has no "◆" and so is not required on the
 * screen. Distance, rating and average price are texts, and '45,000' contains a separator, so
 * `Number` would give NaN for it.
 */
const card = {
  rid: 201,
  image: '/pictures/food/curry-rice-1.jpg',
  name: '◆ Nur Kitchen',
  localName: 'Dapur Nur',
  address: '18 Jalan Semarak',
  distance: '1.2',
  distanceUnit: 'km',
  rating: '4.5',
  averagePrice: '45,000',
  priceSymbol: 'Rp',
  isFavorite: true,
  isNew: true,
  tags: ['Malay'],
  activityH5: { type: '1' },
}
/**
 * The last row of the lists that use it, showing that a restaurant may come with nothing but an id
 * and a name. Its `rid` is text while the full row has the number 201, so ids of both types occur
 * and a strict comparison of '202' with 202 fails.
 */
const bare = { rid: '202', name: '◆ Warung Mak Som' }
/**
 * The translated text comes first. With one argument both fields get the same text: `pair('◆ 18
 * Jalan Semarak')` has it as `target` and `source`. Since the default also replaces undefined, a
 * text lacking one side cannot be built here and is written out, as in `{ source: 'Long wait' }`.
 */
const pair = (target: string, source = target) => ({ target, source })

/** Restaurants, their reviews and cities. */
export default {
  'GET restaurant/list': [card, bare],
  'GET restaurant/recommends': [{ ...card, name: 'Teh Tarik House' }, bare],
  'GET restaurant/special/recommend': [
    { ...card, name: 'Teh Tarik House' },
    { rid: 203, name: 'Kedai Pak Din' },
  ],
  'GET restaurant/favorite/list': { list: [card, bare], total: 2 },
  'GET restaurant/audit/list': {
    list: [
      {
        rid: 9001,
        image: '/pictures/food/curry-rice-2.jpg',
        name: '◆ Roti Corner',
        address: '5 Jalan Alor',
        tags: ['Bakery'],
        averagePrice: '12',
        priceSymbol: 'RM',
        rating: '4.0',
        status: 'PENDING',
      },
      { rid: 9002, name: '◆ Satay Stall', status: 'APPROVED' },
    ],
    totalPage: 1,
  },
  'GET restaurant/info': new ResponseVariants(
    {
      rid: 201,
      name: pair('◆ Nur Kitchen', 'Dapur Nur'),
      address: pair('◆ 18 Jalan Semarak'),
      rating: '4.5',
      averagePrice: '50-80',
      priceSymbol: 'RM',
      isFavorite: true,
      isNew: true,
      tags: ['Malay'],
      phoneNumberList: ['+60 3-1234 5678'],
      description: 'Rice as it should be',
      businessHourList: ['10:00 - 22:00'],
      timeZone: 'Asia/Kuala_Lumpur',
      businessStatus: true,
      latitude: 3.139,
      longitude: 101.687,
      distance: '1.2',
      distanceUnit: 'km',
      commentCount: 5,
      positiveRate: 80,
      sliderImage: ['/pictures/food/curry-rice-1.jpg'],
    },
    {
      rid: 201,
      name: pair('◆ Nur Kitchen'),
      address: { target: '◆ 18 Jalan Semarak' },
      averagePrice: '50-80',
      distance: '0',
    },
  ),
  'GET restaurant/category': [
    {
      id: 1,
      name: '◆ Asian',
      child: [
        { id: 11, name: '◆ Malay food', extra: '/pictures/food/curry-rice-3.jpg' },
        { id: 12, name: '◆ Thai food', extra: '' },
      ],
    },
  ],
  'GET restaurant/city/list': [
    {
      cityId: 2,
      name: 'Kuala Lumpur',
      localName: 'كوالا لمبور',
      latitude: 3.139,
      longitude: 101.687,
      countryCode: 'MY',
    },
  ],
  'GET restaurant/city/location': new ResponseVariants(
    {
      cityId: 2,
      userLangCityName: 'Kuala Lumpur',
      localCityName: 'كوالا لمبور',
      countryCode: 'MY',
      latitude: 3.139,
      longitude: 101.687,
    },
    { cityId: 2, userLangCityName: 'Kuala Lumpur' },
  ),
  'GET public/city/tree': [
    { name: 'Selangor', child: [{ name: 'Shah Alam', cityId: 4, child: [{ name: 'Section 7' }] }] },
  ],

  'GET restaurant/checkin/status': { isCheckedIn: false },
  'POST restaurant/checkin': { integralReward: 10, totalIntegral: 330 },
  'POST restaurant/add/v1': 9003,

  'GET restaurant/review/list': [
    {
      id: 1,
      rid: 201,
      nickname: '◆ Sara',
      avatar: '/pictures/people/4.jpg',
      score: 5,
      comment: pair('◆ The best rice', 'Nasi terbaik'),
      language: 'ms',
      targetLang: 'en',
      createTime: 1_798_000_000_000,
      pics: ['/pictures/food/curry-rice-4.jpg'],
      merchantReplyContent: 'Come again',
      likes: 3,
      comments: 1,
      hasReply: true,
      hasFollowup: false,
    },
    {
      id: 2,
      rid: 201,
      nickname: '◆ Omar',
      score: 3,
      comment: { source: 'Long wait' },
      language: 'en',
      createTime: '2027-01-02 10:00:00',
      likes: 0,
      comments: 0,
    },
  ],
  'GET restaurant/review/stats': new ResponseVariants(
    { overallScore: 4.5, goodReviewRate: 80, totalReviews: 5, positiveReviews: 4, negativeReviews: 1 },
    { totalReviews: 0, positiveReviews: 0, negativeReviews: 0 },
  ),
  'GET restaurant/review/translate': {
    comment: pair('The best rice', 'Nasi terbaik'),
    targetLang: 'en',
    language: 'ms',
  },
  'GET restaurant/review/replay/list': [
    { nickname: 'Nur', avatar: '/pictures/people/5.jpg', comment: { source: 'Thank you' } },
  ],
  'POST restaurant/review/add': 3,
}
