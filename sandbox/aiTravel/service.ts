/*
 * Describes the travel service to the server: its address, its features, and how it reads identity
 * and language from request headers. A client first exchanges its uid for a token, which is kept
 * in world.travelTokens; getUserId later finds the user by that token.
 */
import { randomUUID } from 'node:crypto'
import { RefusedResponse, refuse, type Service } from '../protocol'
import { allowGuests, type Feature } from '../world'
import conversations from './conversations'
import posts from './posts'

const DAY = 86_400_000

const auth: Feature = world => ({
  'POST auth/tesmira-token': allowGuests(({ body }) => {
    const uid = Number(body.uid)
    if (!world.person(uid)) refuse('Nobody is known by this uid')
    const token = randomUUID()
    world.travelTokens.set(token, uid)
    return { token, expiresAt: Date.now() + DAY }
  }),
})

function parseUserInfo(header: string | null) {
  try {
    // A missing header becomes text that is not valid JSON, so it ends in the catch like any other
    // unreadable value.
    return JSON.parse(header ?? '') as { uid?: string }
  } catch {
    return undefined
  }
}

/** The backend of the travel assistant and the travel posts, which has its own access tokens. */
export const aiTravel: Service = {
  root: '/ai-travel/api/v1/',
  features: [auth, conversations, posts],
  findRequestError: ({ headers }) =>
    headers.get('appid') !== 'tesmira-mobile-app'
      ? 'appid is missing'
      : !parseUserInfo(headers.get('userInfo'))
        ? 'userInfo cannot be read'
        : undefined,
  // a token is only valid for the user named in the request
  getUserId: ({ headers }, { travelTokens }) => {
    // The map holds numbers while headers are text, hence the comparison as strings. An unknown
    // token gives no user.
    const uid = travelTokens.get(headers.get('travel-auth')?.replace('Bearer ', '') ?? '')
    return String(uid) === headers.get('uid') ? uid : undefined
  },
  getLanguage: ({ headers }) => headers.get('lang'),
  createResponseBody: (code, message, data) => ({ success: code === 200, message, data }),
  signInRequired: new RefusedResponse('The token is not valid', 401, null, 401),
}
