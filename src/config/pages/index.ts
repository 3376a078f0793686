import account from './account'
import core from './core'
import home from './home'
import message from './message'
import planner from './planner'
import promotions from './promotions'
import type { PageConfig } from './pageConfig'
import scanner from './scanner'
import shop from './shop'
import survey from './survey'
import trade from './trade'
import travel from './travel'
import user from './user'

const pageTable = {
  ...home,
  ...travel,
  ...trade,
  ...message,
  ...user,
  ...core,
  ...account,
  ...scanner,
  ...planner,
  ...survey,
  ...shop,
  ...promotions,
} as const

/** The path of a screen, such as "/pages/user/index". */
export type PagePath = keyof typeof pageTable
/** The path of one of the five tabs. */
export type TabPath = {
  [P in PagePath]: (typeof pageTable)[P] extends { tab: true } ? P : never
}[PagePath]

type QueryKey<P extends PagePath> =
  | ((typeof pageTable)[P] extends { linkQuery: readonly (infer K extends string)[] } ? K : never)
  | ((typeof pageTable)[P] extends { query: readonly (infer K extends string)[] } ? K : never)

/** The query values with which the app can open a screen. Those that are undefined or null are left out. */
export type PageValues<P extends PagePath> = { [K in QueryKey<P>]?: string | number | boolean | null }
/** The query values as the screen receives them: always texts. */
export type PageQuery<P extends PagePath> = { [K in QueryKey<P>]?: string }

export const pages: Record<PagePath, PageConfig> = pageTable
export const HOME = '/pages/index/index'
export const LOGIN = '/pages/users/login/index'
/** The tabs in the order of the tab bar. */
export const tabs = [
  { path: '/pages/index/index', title: 'index.home' },
  { path: '/pages/travel/index', title: 'index.travel' },
  { path: '/pages/trades/index', title: 'index.square' },
  { path: '/pages/message/list', title: 'index.message' },
  { path: '/pages/user/index', title: 'index.account' },
] as const satisfies readonly { path: TabPath; title: string }[]

export const isPagePath = (path: string): path is PagePath => Object.hasOwn(pages, path)
export const isTab = (path: PagePath): path is TabPath => pages[path].tab === true
