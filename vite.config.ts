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

/**
 * Nearly all functions of the start chunk are called at once. With this comment, browsers that support it compile them
 * on another thread.
 */
const compileStartAhead: Plugin = {
  name: 'compile-start-ahead',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && file.name === 'start') file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
}

/**
 * Vue ignores event listeners that were added after an event was fired, and compares their times by the system clock.
 * If the user sets the clock back, taps in an open sheet would have no effect. A counter has the same order, but never
 * goes back.
 */
const countEvents: Plugin = {
  name: 'count-events',
  transform: {
    filter: { id: /@vue\/runtime-dom\// },
    handler: code => ({ code: `${code.replaceAll('Date.now()', '++eventCount')}\nlet eventCount = 0`, map: null }),
  },
}

/**
 * Vant's carousels only work from left to right. In right-to-left languages, the theme sets `--swipe-sign` to -1, which
 * mirrors their offsets and touches.
 */
const mirrorSwipes: Plugin = {
  name: 'mirror-swipes',
  transform: {
    filter: { id: /\/vant\/es\/swipe(-item)?\/Swipe/ },
    handler: code => ({
      code: code
        .replace(/\(\$\{(\+?state\.offset.*?)\}px\)/, '(calc(${$1}px * var(--swipe-sign, 1)))')
        .replace('touch.deltaX.value', '$& * (getComputedStyle(track.value).getPropertyValue("--swipe-sign") || 1)'),
      map: null,
    }),
  },
}

export default defineConfig({
  plugins: [
    vue(),
    components({ dts: false, dirs: [], resolvers: [VantResolver()] }),
    icons({ compiler: 'vue3', scale: 1.25 }),
    compileStartAhead,
    countEvents,
    mirrorSwipes,
  ],
  // removes the options API from Vue, because all components use `setup`
  define: { __VUE_OPTIONS_API__: false },
  resolve: { alias: { '@': here('./src') } },
  css: { postcss: { plugins: cssPlugins } },
  json: { stringify: true },
  build: {
    target: ['chrome111', 'safari16.4'],
    chunkSizeWarningLimit: 700,
    // preloads only the styles of a screen, because it waits for them; scripts load quickly from the phone
    modulePreload: {
      polyfill: false,
      resolveDependencies: (_, files, { hostType }) =>
        hostType === 'html' ? files : files.filter(file => file.endsWith('.css')),
    },
    rolldownOptions: {
      // slow machines would cause warnings
      checks: { pluginTimings: false },
      output: {
        codeSplitting: {
          groups: [
            // one chunk per language
            {
              debugName: 'messages',
              test: /locale\/messages\//,
              name: id => `messages-${/locale\/messages\/([\w-]+)\//.exec(id)?.[1]}`,
              priority: 1,
            },
            // one chunk for everything that the start needs, because a large file compresses better
            { test: /src\/main\.ts$/, name: 'start' },
            // and one for what is loaded next
            { test: /src\/(services\/app\/launch|start\/screenFiles)\.ts$/, name: 'launch' },
            // components that many screens use: a single chunk instead of about forty small ones per screen
            { test: /\.vue|vant|icons\//, name: 'common', minShareCount: 6 },
          ],
        },
      },
    },
  },
  // Vant's components are imported by templates: if they were pre-bundled, the page would reload for each new one
  optimizeDeps: { exclude: ['vant'] },
  server: {
    proxy: {
      '/api': sandbox,
      '/ai-travel': sandbox,
      '/map': sandbox,
      '/pictures': sandbox,
      '/guide': sandbox,
      '/support': sandbox,
      '/films': sandbox,
    },
  },
  // on a busy machine, loading the texts of 15 languages takes long
  test: { include: ['{src,sandbox,build}/**/*.test.ts'], setupFiles: ['src/test/setup.ts'], testTimeout: 30_000 },
})
