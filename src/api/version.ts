import { request } from '@/utils/server/request'

/** The newest release, as the backend knows it. */
export interface UpdateRecord {
  latestVersionCode?: number | string
  latestVersion?: string
  /** What is new. */
  updateDescription?: string | null
  downloadUrl?: string
  /** The user is to update before going on. */
  forceUpdate?: boolean
  officialWebsiteUrl?: string
  releaseDate?: string
}

export const checkUpdate = () => request.get<UpdateRecord | null>('public/version/check', undefined, { noAuth: true })
