import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { typedParser } from './build/typedLint.js'

/** The folders of `src/`: each may only import from those after it. */
const folders = ['start', 'pages', 'components', 'services', 'store', 'api', 'utils', 'locale', 'platform', 'config']

const importRules = folders.slice(1).map((folder, index) => ({
  files: [`src/${folder}/**`],
  rules: {
    '@typescript-eslint/no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            regex: `^(@/|(\\.\\./)+)(${folders.slice(0, index + 1).join('|')})/`,
            allowTypeImports: true,
            message: `${folder}/ must not import from that folder: see the order of folders in the README.`,
          },
          ...(folder === 'pages'
            ? [
                {
                  regex: '^(@/pages/|\\.\\./)',
                  message: 'Screens must not import from one another: move shared code to components/ or services/.',
                },
              ]
            : []),
          ...(['utils', 'locale', 'platform', 'config'].includes(folder)
            ? []
            : [{ regex: 'utils/server/(client|request)$', message: 'Use `backend`, which handles lost responses.' }]),
          ...(folder === 'platform'
            ? []
            : [
                {
                  regex: '^(@capacitor|@capgo|@capacitor-community|capacitor-)',
                  message: 'Only platform/ may use plugins of the phone.',
                },
              ]),
        ],
      },
    ],
  },
}))

/** Symbols and names that are not translated. */
const sameEverywhere = [...'()+-*/%#@?:：.·•…×“”📍0123456789', 'D', 'NRV', 'PayPal', 'WhatsApp', 'Tesmira']

const DIALOGS = 'showModal|showActionSheet|showPicker|showDatePicker'
/**
 * Finds code such as `await load(); openPage(…)` in `useSubmit`: "A ~ B" means B in a statement after A. Dialogs and
 * requests in `abortIfLeft` do not count, because nothing follows them if the user leaves the page.
 */
const openingAfterRequest = [
  'CallExpression[callee.name=useSubmit]',
  `:has(AwaitExpression[argument.callee.name!=/^(abortIfLeft|${DIALOGS})$/])`,
  `~ * Identifier[name=/^(openPage|replacePage|goBack|switchTab|closeAllAndOpen|getPreOrder|${DIALOGS})$/]`,
].join(' ')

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
    // it throws server responses, as its callers expect
    ignores: ['src/utils/server/request.ts'],
    rules: {
      '@typescript-eslint/only-throw-error': [
        'error',
        { allowThrowingAny: true, allowThrowingUnknown: true, allowRethrowing: true },
      ],
    },
  },
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: typedParser } },
    rules: {
      // only `ServerHtml.vue`, which sanitises its content, disables this rule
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
        ...['localStorage', 'sessionStorage', 'indexedDB'].map(name => ({
          name,
          message: 'Use the functions of utils/storage/cache.ts, with a key from config/stored/.',
        })),
      ],
    },
  },
  {
    files: ['src/**'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: openingAfterRequest,
          message:
            'The user may have left the page by then: see `abortIfLeft` or, after a change, `useDelayedGoBack` and `replacePages`.',
        },
      ],
    },
  },
  {
    // sample pages in a single language, and pages for tests
    files: ['src/pages/{foods/ingredient,profile,video/detail}/**', 'journeys/**'],
    rules: { 'vue/no-bare-strings-in-template': 'off' },
  },
  ...importRules,
)
