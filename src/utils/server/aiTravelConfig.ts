import { config } from '@/config/app'
import { endpoints } from '@/config/aiTravel'
import type { TravelAuth } from '@/config/stored/planner'
import { readRecord, storage, writeRecord } from '@/utils/storage/cache'
import { clearAiTravelTokens } from '@/utils/storage/personal'
import { getServerTime } from './clock'
import { nonBlankText, number, record, type Schema } from './read'

const DEFAULT_TOKEN_LIFETIME_MS = 86_400_000

const travelAuthSchema: Schema<TravelAuth> = record({ token: nonBlankText }, { expiresAt: number, issuedAt: number })

/** Stores the signed-in user's token for the AI-travel service. */
const tokenManager = {
  get() {
    const storedToken = readRecord('ai_travel', travelAuthSchema) ?? readRecord('AI_TRAVEL_AUTH', travelAuthSchema)
    if (!storedToken) return null
    if (!storedToken.expiresAt || storedToken.expiresAt >= getServerTime()) return storedToken.token
    tokenManager.clear()
    return null
  },
  save(token: string, expiresAt?: number) {
    const now = getServerTime()
    writeRecord('ai_travel', { token, expiresAt: expiresAt || now + DEFAULT_TOKEN_LIFETIME_MS, issuedAt: now })
    storage.removeItem('AI_TRAVEL_AUTH')
  },
  clear: clearAiTravelTokens,
}

export const aiTravelConfig = {
  /** Without a trailing slash. */
  baseUrl: storage.getItem('ai_travel_base_url') || config.AI_TRAVEL_URL,
  endpoints,

  /** Replaces the `{names}` in a path with values, without encoding them. */
  buildEndpoint: (template: string, params: Record<string, string | number> = {}) =>
    Object.entries(params).reduce((path, [name, value]) => path.replace(`{${name}}`, () => String(value)), template),

  setBaseUrl(url: string) {
    if (!url) return
    aiTravelConfig.baseUrl = url
    storage.setItem('ai_travel_base_url', url)
  },

  tokenManager,
}
