import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from '../../src/App.vue'
import { globalData } from '../../src/store/globalData'
import { previewImages, showModal } from '../../src/utils/screen/dialogs'
import { emitEvent } from '../../src/utils/screen/events'
import * as stack from '../../src/utils/screen/pageStack'
import { toLogin } from '../../src/utils/server/session'
import '../../src/theme/theme.css'
import Faulty from './Faulty.vue'
import Rows from './Rows.vue'
import Screen from './Screen.vue'

/**
 * Functions that the journeys of the page stack call in the browser. This page renders the app with test screens: one
 * with a list, one that throws errors, and a plain one for all other routes.
 */
const steering = { ...stack, globalData, previewImages, showModal, emitEvent, toLogin }
export type Steering = typeof steering

Object.assign(window, { steer: steering })
stack.startPageStack()
const getScreen = (path: string) => ({ '/pages/news_list/index': Rows, '/pages/webview/index': Faulty })[path] ?? Screen
createApp(App, { getLoadedScreen: getScreen, loadScreen: async (path: string) => getScreen(path) })
  .use(createPinia())
  .mount('#app')
