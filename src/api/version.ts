import { flag, number, withDefault, record, text, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** The newest version of the app. */
const releaseSchema = record(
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
export type AppRelease = Infer<typeof releaseSchema>

/** Returns the newest version of the app, even if it is the installed one, or null if the server names none. */
export const checkUpdate = () =>
  backend.get('public/version/check', undefined, { schema: withDefault(releaseSchema, null), noAuth: true })
