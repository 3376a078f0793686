import { flag, number, or, record, text, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** The latest release. */
const release = record(
  {},
  {
    latestVersionCode: number,
    latestVersion: text,
    /** Release notes. */
    updateDescription: text,
    downloadUrl: text,
    /** Whether the user has to update before continuing. */
    forceUpdate: flag,
    officialWebsiteUrl: text,
    releaseDate: text,
  },
)
export type UpdateRecord = Read<typeof release>

export const checkUpdate = () => backend.get('public/version/check', undefined, { read: or(release, null), noAuth: true })
