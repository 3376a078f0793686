import type { Component } from 'vue'
import type { PagePath } from '@/config/pages'
import Home from '@/pages/index/index.vue'

/** Loads the list of all screen files. It is loaded separately, because it would make the first package too large. */
export const loadScreenModules = () => import('./screenFiles')

/** The screens whose code has been loaded. Home is part of the first package. */
const loadedScreens = new Map<PagePath, Component>([['/pages/index/index', Home]])

/** Returns the component of a screen, or undefined if its code has not been loaded yet. */
export const getLoadedScreen = (path: PagePath) => loadedScreens.get(path)

/** Returns the component of a screen. Its code is loaded when the screen is first opened. */
export async function loadScreen(path: PagePath): Promise<Component> {
  const { screenModules } = await loadScreenModules()
  const screen = await screenModules[`..${path}.vue`]!()
  loadedScreens.set(path, screen)
  return screen
}
