import { createRenderer } from 'vue'
import type { PagePath } from '@/config/pages'
import { PAGE_KEY } from '@/utils/screen/page'
import { getTopPage, openPage } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'

const nothing = () => null
const { createApp } = createRenderer<object, object>({
  insert: nothing,
  remove: nothing,
  patchProp: nothing,
  createElement: () => ({}),
  createText: () => ({}),
  createComment: () => ({}),
  setText: nothing,
  setElementText: nothing,
  parentNode: nothing,
  nextSibling: nothing,
})

/** Opens a page for the current user, and runs `setup` in a component of it that renders nothing. */
export function openScreen<T>(path: PagePath, setup: () => T) {
  ;(openPage as (path: PagePath) => void)(path)
  const page = getTopPage()!
  page.user = userId.value === undefined ? undefined : String(userId.value)
  let api!: T
  const app = createApp({
    setup() {
      api = setup()
      return nothing
    },
  })
  app.provide(PAGE_KEY, page)
  app.mount({})
  return { page, /** What `setup` has returned. */ api, close: () => app.unmount() }
}
