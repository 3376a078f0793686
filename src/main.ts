import { storageLoaded } from './start/storageLoaded'
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { hideSplash } from './platform/statusBar'
import { loadSystemInfo } from './platform/system'
import { loadScreenModules, getLoadedScreen, loadScreen } from './start/screens'
import { initLanguage } from './services/language/uiLanguage'
import { useAppStore } from './store/app'
import { startPageStack } from './utils/screen/pageStack'
import { waitForIdle } from './utils/screen/wait'
import './theme/theme.css'

async function start() {
  // all that follows reads the storage and the system information synchronously
  await Promise.all([storageLoaded, loadSystemInfo()])
  await initLanguage()

  const app = createApp(App, { getLoadedScreen, loadScreen })
  app.config.errorHandler = (error, _instance, errorInfo) => console.error('[Global] 组件级错误:', error, errorInfo)
  app.use(createPinia())
  useAppStore()
  startPageStack()
  app.mount('#app')
  void hideSplash()
  await waitForIdle()
  void loadScreenModules().catch(() => {})
  const { runStartupTasks } = await import('./services/app/launch')
  runStartupTasks()
}

// phones do not log unhandled rejections on their own
addEventListener('unhandledrejection', ({ reason }) => console.error('[Native] 原生异常:', reason))

// not awaited at the top level: in the build, chunks that `start` loads import shared modules from the chunk of this
// file, and would wait for it forever
void start()
