import { list, record, text, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** A picture that links to a screen of the app. */
const banner = record({ pic: text }, { url: text })
export type Banner = Read<typeof banner>

const menuEntry = record({ name: text }, { pic: text, url: text })
export type MenuEntry = Read<typeof menuEntry>

export const getIndexData = (signal?: AbortSignal) => backend.get('index', {}, { read: record({ banner: list(banner), menus: list(menuEntry) }), noAuth: true, signal })

/** Returns the URL of the customer service page. */
export const kefuConfig = (signal?: AbortSignal) => backend.get('public/kefu/config', {}, { read: record({}, { yzfUrl: text }), noAuth: true, signal })
