import { list, record, text, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** A picture on the Home tab. `url` is the path of the screen that it opens. */
const bannerSchema = record({ pic: text }, { url: text })
export type HomeBanner = Infer<typeof bannerSchema>

const menuEntrySchema = record({ name: text }, { pic: text, url: text })
/** An entry of the menu on the Home tab. */
export type HomeMenuEntry = Infer<typeof menuEntrySchema>

/** Returns the banners and the menu of the Home tab. */
export const getIndexData = (signal?: AbortSignal) =>
  backend.get(
    'index',
    {},
    { schema: record({ banner: list(bannerSchema), menus: list(menuEntrySchema) }), noAuth: true, signal },
  )

/** Returns the URL of the customer service page. */
export const kefuConfig = (signal?: AbortSignal) =>
  backend.get('public/kefu/config', {}, { schema: record({}, { yzfUrl: text }), noAuth: true, signal })
