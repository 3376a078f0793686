/*
 * Holds sample answers for the travel assistant, its chat history, and travel posts with their
 * comments. Small constants are composed into one large assistant answer, and the exported map
 * pairs it with a minimal variant. Requests are matched by pattern, so `GET posts/explore` fits
 * both its own key and `GET posts/:id`; the index prefers the key with fewer parameters. Times
 * come as milliseconds, as seconds and as ISO text: 1_798_000_000 seconds is the same instant as
 * 1_798_000_000_000 milliseconds.
 */
import { RawResponse } from '../protocol'
import { ResponseVariants } from './responseVariants'

const PICTURE = '/pictures/food/curry-rice-18.jpg'
/**
 * Nested as `location` in a spot but spread flat into a map point, so both shapes keep the same
 * coordinates. The negative longitude means west.
 */
const TANNERIES = { latitude: 34.06, longitude: -4.97 }

/**
 * Appears both in `recommendedProducts` and in `tourRecommendations.products`, so a field added
 * here is allowed in both lists. Prices come in two types, `price` as a number and `originalPrice`
 * as text; the field filter compares names, not types.
 */
const tour = {
  id: 1,
  productCode: 'FEZ2D',
  name: 'Fez on foot',
  subtitle: 'Through the gates',
  price: 999,
  originalPrice: '1200',
  imageUrl: PICTURE,
  images: [PICTURE],
  productType: 'IND',
  productTypeLabel: 'Private',
  category: 'City',
  rating: '4.5',
  location: 'Fez',
  description: 'Two days of alleys',
  highlights: ['The tanneries'],
  languages: ['en'],
}

/**
 * Serves as the `itinerary` of a plan and as `itineraryData`. The first spot has every field and
 * the second just a name; merged, they allow the full set for each spot. The length of 2 days is
 * repeated in `route.totalDays`, `totalDays` and `days`, and these have to change together.
 */
const itinerary = {
  title: 'Two days in Fez',
  route: { destination: 'Fez', totalDays: 2, budget: 300 },
  spots: [
    {
      name: 'The tanneries',
      location: TANNERIES,
      dayRange: [1],
      weatherInfo: { weather: 'Sunny', temperature: '24°C' },
      imageUrl: PICTURE,
      coverImage: PICTURE,
      images: [PICTURE],
      metadata: { imageUrl: PICTURE },
      destination: 'Fez',
      address: 'Medina',
      activities: [{ title: 'A walk', description: 'Bring mint' }],
    },
    { name: 'The gate' },
  ],
  totalDays: 2,
  days: 2,
  budget: 300,
  weatherInfo: { weather: 'Sunny', temperature: '24°C' },
}

/**
 * Shared by `recommendedRestaurants` and the plan's `halalRestaurants`; `hasHalalOptions` is true
 * to agree with this list not being empty.
 */
const tables = [{ id: 1, name: 'Dar Fez', description: 'Roof with a view', address: 'Medina' }]
/**
 * Spread into `tourRecommendations` and `aiPlan`, which then add their own content. Keys written
 * after the spread win over these.
 */
const tab = {
  title: 'Fez',
  subtitle: 'With a guide',
  selectionKey: 'tour',
  selectable: true,
  selectionHint: 'Choose one',
}

/**
 * The full variant of `GET ai/result/:id`; the minimal one has just `guidanceMessage`, so every
 * other field here is optional. `itineraryIntent` and `cityId` are null but remain known names,
 * and whatever a sandbox response puts there passes without a check of its inner fields.
 */
const answer = {
  guidanceMessage: 'Go to Fez',
  itineraryIntent: null,
  recommendedProducts: [tour],
  tourRecommendations: { ...tab, products: [tour] },
  aiPlan: {
    ...tab,
    available: true,
    plans: [
      {
        planId: 'p1',
        planType: 'AI',
        name: 'Two days in Fez',
        summary: 'Alleys and gates',
        duration: '2 days',
        highlightSpots: ['The tanneries'],
        itinerary,
        halalRestaurants: tables,
        hasHalalOptions: true,
        hasWeather: true,
        mapPoints: [{ name: 'The tanneries', ...TANNERIES, day: 1 }],
        destination: 'Fez',
        cityId: null,
      },
    ],
  },
  itineraryData: itinerary,
  recommendedRestaurants: tables,
  suggestedQuestions: ['With whom?'],
}

/** The service of the travel assistant and the travel posts. */
export default {
  'POST auth/tesmira-token': new ResponseVariants(
    { token: 'a-token', expiresAt: 1_798_000_000_000 },
    { token: 'a-token' },
  ),
  'GET posts/:id': new ResponseVariants(
    {
      id: 1,
      title: 'A village in the hills',
      content: 'We came for tea.',
      media: [
        {
          type: 'IMAGE',
          mediaType: 'IMAGE',
          cdnUrl: '/pictures/food/curry-rice-18.jpg',
          url: '/pictures/food/curry-rice-18.jpg',
          thumbnailUrl: '',
          objectUrl: '',
          duration: 0,
          width: 4,
          height: 3,
        },
      ],
      likeCount: 5,
      commentCount: 2,
      viewCount: 90,
      isLiked: true,
      author: {
        id: 9,
        nickname: 'Mehmet',
        displayName: 'Mehmet',
        name: 'Mehmet',
        avatar: '/pictures/people/4.jpg',
        avatarUrl: '/pictures/people/4.jpg',
      },
      authorId: 9,
      createdAt: 1_798_000_000_000,
    },
    {
      id: 1,
      title: '◆ A village in the hills',
      content: '◆ We came for tea.',
      mediaList: [{ type: 'IMAGE', url: '/pictures/food/curry-rice-18.jpg' }],
      likes: 5,
      commentsCount: 2,
      views: 90,
      liked: true,
      author: { userId: 9, username: '◆ Mehmet' },
      createTime: 1_798_000_000,
    },
  ),
  'GET posts/explore': { content: [{ id: 1, title: 'A village in the hills' }], last: true },
  'POST posts/:id/like': new ResponseVariants({ liked: true, likeCount: 6 }, {}),
  'GET comments/post/:id': {
    last: true,
    content: [
      {
        id: 1,
        postId: 1,
        parentId: null,
        content: '◆ How lovely',
        author: { id: 2, displayName: '◆ Sara', username: 'sara', avatarUrl: '/pictures/people/4.jpg' },
        createdAt: '2027-01-02T10:00:00.123456',
      },
      { id: 2, postId: 1, parentId: 1, content: '◆ It is', createTime: 1_798_000_000 },
    ],
  },
  'POST comments': { id: 3, postId: 1, content: 'Which month?' },

  'GET chat-history': new ResponseVariants(
    {
      content: [{ group_id: 'chat_1', role: 'USER', content: 'Where to in May?', created_at: 1_798_000_000_000 }],
      last: true,
    },
    [
      { group_id: 'chat_1', role: 'USER', content: '◆ Where to in May?', created_at: '2026-01-02T10:00:00' },
      {
        groupId: 'chat_1',
        role: 'ASSISTANT',
        content: '{"success":true,"data":{"guidanceMessage":"Go to Fez"}}',
        createdAt: 1_798_000_000_000,
      },
    ],
  ),
  'GET chat-history/messages': {
    content: [{ group_id: 'chat_1', role: 'USER', content: '◆ Where to in May?', created_at: '2026-01-02T10:00:00' }],
    last: true,
  },
  'DELETE chat-history/:id': null,
  'POST ai/prompt/async': { taskId: 'task' },
  'GET ai/result/:id': new ResponseVariants(answer, { guidanceMessage: 'Go to Fez' }),
  'POST trip/save-itinerary': new RawResponse({ success: true, tripPlanId: 7 }),
  'GET trip/:id': {
    title: '◆ Two days in Fez',
    destination: '◆ Fez',
    totalDays: 2,
    budget: 300,
    status: 'ACTIVE',
    itinerary:
      '{"days":[{"day":1,"date":"2027-05-01","activities":[{"time":"09:00","title":"◆ The tanneries","description":"Bring mint","location":"Medina"}]},{"activities":[{"name":"◆ The gate"}]}]}',
    createdAt: null,
    createdTime: '2027-01-02',
  },
}
