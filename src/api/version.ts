import { flag, number, or, record, text, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** The newest release, as the backend knows it. */
const release = record(
  {},
  {
    latestVersionCode: number,
    latestVersion: text,
    /** What is new. */
    updateDescription: text,
    downloadUrl: text,
    /** The user is to update before going on. */
    forceUpdate: flag,
    officialWebsiteUrl: text,
    releaseDate: text,
  },
)
export type UpdateRecord = Read<typeof release>

export const checkUpdate = () => backend.get('public/version/check', undefined, { read: or(release, null), noAuth: true })
