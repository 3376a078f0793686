import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import icons from 'unplugin-icons/vite'
import components from 'unplugin-vue-components/vite'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { cssPlugins } from './build/css.ts'

/** Runs behind `npm run dev`. */
const sandbox = process.env.SANDBOX ?? 'http://127.0.0.1:5180'
const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

/** Nearly all of the start package runs at once: browsers that know this line compile it beside the main thread. */
const compileStartAhead: Plugin = {
  name: 'compile-start-ahead',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle)) if (file.type === 'chunk' && file.name === 'start') file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
}

/**
 * Vue ignores listeners that were attached after an event had begun. It compares the two by the system clock: once that
 * is set back, taps in an open sheet would do nothing. A counter keeps the order just as well.
 */
const countEvents: Plugin = {
  name: 'count-events',
  transform: {
    filter: { id: /@vue\/runtime-dom\// },
    handler: code => ({ code: `${code.replaceAll('Date.now()', '++eventCount')}\nlet eventCount = 0`, map: null }),
  },
}

export default defineConfig({
  plugins: [vue(), components({ dts: false, dirs: [], resolvers: [VantResolver()] }), icons({ compiler: 'vue3', scale: 1.25 }), compileStartAhead, countEvents],
  // every component has a setup: Vue can leave out the older way to write them
  define: { __VUE_OPTIONS_API__: false },
  resolve: { alias: { '@': here('./src') } },
  css: { postcss: { plugins: cssPlugins } },
  json: { stringify: true },
  build: {
    target: ['chrome111', 'safari16.4'],
    chunkSizeWarningLimit: 700,
    // a screen names its styles ahead, for it waits for them; scripts lie on the phone and are found by themselves
    modulePreload: { polyfill: false, resolveDependencies: (_, files, { hostType }) => (hostType === 'html' ? files : files.filter(file => file.endsWith('.css'))) },
    rolldownOptions: {
      // a slow machine is no fault of the build
      checks: { pluginTimings: false },
      output: {
        codeSplitting: {
          groups: [
            // one request for a language
            { debugName: 'messages', test: /locale\/messages\//, name: id => `messages-${/locale\/messages\/([\w-]+)\//.exec(id)?.[1]}`, priority: 1 },
            // and one for all that the start needs, which packs better than its pieces
            { test: /src\/main\.ts$/, name: 'start' },
            // the same for what follows it
            { test: /src\/(services\/app\/launch|start\/screenFiles)\.ts$/, name: 'launch' },
            // what many screens are made of: one file, and not some forty small ones with each screen
            { test: /\.vue|vant|icons\//, name: 'common', minShareCount: 6 },
          ],
        },
      },
    },
  },
  // its parts come with the first template that names them: bundled ahead, each new one would load the page again
  optimizeDeps: { exclude: ['vant'] },
  server: { proxy: { '/api': sandbox, '/ai-travel': sandbox, '/map': sandbox, '/pictures': sandbox, '/guide': sandbox, '/support': sandbox, '/films': sandbox } },
  // a busy machine takes long to read 15 message tables
  test: { include: ['{src,sandbox,build}/**/*.test.ts'], setupFiles: ['src/test/setup.ts'], testTimeout: 30_000 },
})
