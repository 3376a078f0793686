import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { typedParser } from './build/typedLint.js'

/** The rooms of the house, the highest first: each imports only from those below it. */
const rooms = ['start', 'pages', 'components', 'services', 'store', 'api', 'utils', 'locale', 'platform', 'config']

const walls = rooms.slice(1).map((room, index) => ({
  files: [`src/${room}/**`],
  rules: {
    '@typescript-eslint/no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            regex: `^(@/|(\\.\\./)+)(${rooms.slice(0, index + 1).join('|')})/`,
            allowTypeImports: true,
            message: `${room}/ is below that room: move the piece down, or the work up.`,
          },
          ...(room === 'pages' ? [{ regex: '^(@/pages/|\\.\\./)', message: 'Screens do not import one another: a shared piece lives in components/.' }] : []),
          ...(['utils', 'locale', 'platform', 'config'].includes(room)
            ? []
            : [{ regex: 'utils/server/(client|request)$', message: 'Requests go through `backend`, which knows what to do when a response is lost.' }]),
          ...(room === 'platform' ? [] : [{ regex: '^(@capacitor|@capgo|@capacitor-community|capacitor-)', message: 'Only platform/ speaks to the phone.' }]),
        ],
      },
    ],
  },
}))

/** Signs and names that need no translation. */
const sameEverywhere = [...'()+-*/%#@?:：.·•…×“”📍0123456789', 'D', 'NRV', 'PayPal', 'WhatsApp', 'Tesmira']

export default ts.config(
  { ignores: ['dist', 'android', 'ios', '.cache', 'bench', 'public'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  {
    files: ['{src,journeys,sandbox}/**/*.ts'],
    languageOptions: { parser: typedParser },
  },
  {
    files: ['{src,journeys,sandbox}/**'],
    languageOptions: { parserOptions: { projectService: true } },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  {
    files: ['src/**'],
    // its failures have the forms that other code expects
    ignores: ['src/utils/server/request.ts'],
    rules: { '@typescript-eslint/only-throw-error': ['error', { allowThrowingAny: true, allowThrowingUnknown: true, allowRethrowing: true }] },
  },
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: typedParser } },
    rules: {
      // the sanitised-HTML component is the one exception, and says so
      'vue/no-v-html': 'error',
      'vue/no-bare-strings-in-template': ['error', { allowlist: sameEverywhere }],
      'vue/multi-word-component-names': 'off',
      'vue/max-attributes-per-line': 'off',
      'vue/singleline-html-element-content-newline': 'off',
      'vue/multiline-html-element-content-newline': 'off',
      'vue/html-self-closing': ['warn', { html: { void: 'always', normal: 'always', component: 'always' } }],
      'vue/html-indent': 'off',
      'vue/html-closing-bracket-newline': 'off',
      'vue/attributes-order': 'off',
      'vue/require-default-prop': 'off',
      'vue/require-explicit-emits': 'error',
    },
  },
  {
    rules: {
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/no-explicit-any': 'off',
      '@typescript-eslint/no-unused-expressions': ['error', { allowShortCircuit: true, allowTernary: true }],
      'no-empty-pattern': 'off',
      'prefer-const': ['error', { destructuring: 'all' }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
    },
  },
  {
    files: ['src/**'],
    ignores: ['src/platform/**'],
    rules: {
      'no-restricted-globals': [
        'error',
        ...['localStorage', 'sessionStorage', 'indexedDB'].map(name => ({ name, message: 'What the phone keeps has its name in config/stored/: see utils/storage/cache.ts.' })),
      ],
    },
  },
  {
    // sample pages for readers of one language, and those that only journeys open
    files: ['src/pages/{foods/ingredient,profile,video/detail}/**', 'journeys/**'],
    rules: { 'vue/no-bare-strings-in-template': 'off' },
  },
  ...walls,
)
