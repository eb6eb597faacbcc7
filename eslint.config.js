import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import typescript from 'typescript-eslint'

/** From the ground up: a floor imports only from the floors below it. */
const floors = ['platform', 'api', 'shell', 'composables', 'view-modules', 'components', 'pages']

const floorRules = floors.map((floor, level) => ({
  files: [`src/${floor}/**/*.{ts,vue}`],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          ...floors.slice(level + 1).map((above) => ({
            group: [`@/${above}/**`, `**/../${above}/**`],
            message: `${floor}/ lies below ${above}/.`,
          })),
          ...(floor === 'pages'
            ? [{ group: ['@/pages/**'], message: 'What two pages need moves down to a lower floor.' }]
            : []),
          ...(floor === 'platform'
            ? []
            : [{ group: ['@capacitor/*'], message: 'The phone is known only inside platform/.' }]),
          { group: ['**/service/**'], message: 'The local service is never in the product.' },
          { group: ['**/hybrid/**'], message: 'The writing community is an app of its own.' },
        ],
      },
    ],
  },
}))

/** An app of its own, above the floors of this one. */
const communityRules = (files, patterns) => ({
  files: [`hybrid/html/writing-community/${files}`],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          { group: ['@/pages/**'], message: 'Pages are opened by openRoute().' },
          { regex: '^@/api$', message: 'The community has calls of its own: request.ts.' },
          { group: ['@capacitor/*'], message: 'The phone is known only inside platform/.' },
          { group: ['**/service/**'], message: 'The local service is never in the product.' },
          ...patterns,
        ],
      },
    ],
  },
})

/** Missing on iOS 15.5 or in an Android web view 108. */
const newerFunctions = [
  'canParse',
  'fromAsync',
  'groupBy',
  'isWellFormed',
  'toReversed',
  'toSorted',
  'toSpliced',
  'toWellFormed',
  'with',
  'withResolvers',
]

export default typescript.config(
  {
    ignores: [
      'dist*/**',
      'node_modules/**',
      '.cache/**',
      'android/**',
      'ios/**',
      'test-results/**',
      'playwright-report/**',
    ],
  },
  ...typescript.configs.recommended,
  ...vue.configs['flat/recommended'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: typescript.parser } } },
  {
    rules: {
      '@typescript-eslint/no-explicit-any': 'off',
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'no-undef': 'off',
    },
  },
  {
    files: ['{src,hybrid,service,tests}/**/*.{ts,vue}'],
    languageOptions: {
      parserOptions: {
        projectService: true,
        tsconfigRootDir: import.meta.dirname,
        extraFileExtensions: ['.vue'],
      },
    },
    rules: {
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
      '@typescript-eslint/no-floating-promises': 'error',
    },
  },
  {
    files: ['{src,hybrid}/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'Literal[regex.pattern=/\\(\\?<[=!]/]',
          message: 'iPhones before iOS 16.4 cannot load a file with a lookbehind.',
        },
        {
          selector: `MemberExpression[property.name=/^(${newerFunctions.join('|')})$/]`,
          message: 'The oldest phones lack it.',
        },
        {
          selector: 'MemberExpression[object.name="AbortSignal"][property.name=/^(any|timeout)$/]',
          message: 'The oldest phones lack it.',
        },
        {
          selector:
            'ExpressionStatement > AwaitExpression > CallExpression[callee.name=/^(showConfirm|askNoticeConfirm)$/]',
          message: 'The answer may be no.',
        },
      ],
    },
  },
  ...floorRules,
  communityRules('**/*.{ts,vue}', []),
  communityRules('{views,shared}/**/*.{ts,vue}', [
    { group: ['**/views/**'], message: 'What two views need moves to shared/.' },
    { group: ['**/host/**'], message: 'Views know nothing of the frame that they stand in.' },
  ]),
  {
    files: ['src/{pages/index,components/feed}/**/*.{ts,vue}'],
    rules: {
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          name: '@/api',
          message: 'The first file would hold the calls of all pages: take those of api/calls/.',
        },
      ],
    },
  },
  prettier,
)
