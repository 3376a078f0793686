import { storageLoaded } from './start/storageLoaded'
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { hideSplash } from './platform/statusBar'
import { loadSystemInfo } from './platform/system'
import { loadScreenFiles, getLoadedScreen, loadScreen } from './start/screens'
import { initLanguage } from './services/language/uiLanguage'
import { useAppStore } from './store/app'
import { startPageStack } from './utils/screen/pageStack'
import { waitForIdle } from './utils/screen/wait'
import './theme/theme.css'

async function start() {
  // everything else reads the storage and the phone's description as it starts
  await Promise.all([storageLoaded, loadSystemInfo()])
  await initLanguage()

  const app = createApp(App, { loaded: getLoadedScreen, load: loadScreen })
  app.config.errorHandler = (error, _instance, where) => console.error('[Global] 组件级错误:', error, where)
  app.use(createPinia())
  useAppStore()
  startPageStack()
  app.mount('#app')
  void hideSplash()
  await waitForIdle()
  void loadScreenFiles().catch(() => {})
  const { launch } = await import('./services/app/launch')
  launch()
}

// a phone's log has only what is written to it
addEventListener('unhandledrejection', ({ reason }) => console.error('[Native] 原生异常:', reason))

// not awaited: what is fetched on the way may need this module, which would then wait for itself
void start()
