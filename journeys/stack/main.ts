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

/** What the journeys of the page stack steer it by: the app's frame, with one plain screen for most routes, one of rows, and one full of faults. */
const steering = { ...stack, globalData, previewImages, showModal, emitEvent, toLogin }
export type Steering = typeof steering

Object.assign(window, { steer: steering })
stack.startPageStack()
const screenOf = (path: string) => ({ '/pages/news_list/index': Rows, '/pages/webview/index': Faulty })[path] ?? Screen
createApp(App, { loaded: screenOf, load: async (path: string) => screenOf(path) })
  .use(createPinia())
  .mount('#app')
