import type { Component } from 'vue'
import type { PagePath } from '@/config/pages'
import Home from '@/pages/index/index.vue'

/** Where each screen's code lies: too long a list for the start, so it is fetched right after it. */
export const loadScreenFiles = () => import('./screenFiles')

/** Screens whose code is here already; Home comes with the start package. */
const loadedScreens = new Map<PagePath, Component>([['/pages/index/index', Home]])

export const getLoadedScreen = (path: PagePath) => loadedScreens.get(path)

/** The code of a screen, fetched when it is first opened. */
export async function loadScreen(path: PagePath): Promise<Component> {
  const { screenFiles } = await loadScreenFiles()
  const screen = await screenFiles[`..${path}.vue`]!()
  loadedScreens.set(path, screen)
  return screen
}
