import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import typescript from 'typescript-eslint'

/** The layers of `src/`, the lowest first. Files import only from their own layer and from the layers before it. */
const layers = ['platform', 'api', 'shell', 'composables', 'view-modules', 'components', 'pages']

const layerRules = layers.map((layer, level) => ({
  files: [`src/${layer}/**/*.{ts,vue}`],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          ...layers.slice(level + 1).map((above) => ({
            group: [`@/${above}/**`, `**/../${above}/**`],
            message: `${layer}/ must not import from ${above}/, which is a higher layer.`,
          })),
          ...(layer === 'pages'
            ? [
                {
                  group: ['@/pages/**'],
                  message: 'Pages do not import from each other: move shared code to a lower layer.',
                },
              ]
            : []),
          ...(layer === 'platform'
            ? []
            : [{ group: ['@capacitor/*'], message: 'Only platform/ may use Capacitor.' }]),
          { group: ['**/service/**'], message: 'The local service must not become a part of the app.' },
          {
            group: ['**/hybrid/**'],
            message: 'The writing community is a separate app, from which nothing is imported.',
          },
        ],
      },
    ],
  },
}))

/** Rules for the writing community. It is a separate app, which may use all layers below `pages/`. */
const communityRules = (files, patterns) => ({
  files: [`hybrid/html/writing-community/${files}`],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            group: ['@/pages/**'],
            message: 'Open pages of the app with openRoute() instead of importing them.',
          },
          { regex: '^@/api$', message: 'The community sends its requests with its own request.ts.' },
          { group: ['@capacitor/*'], message: 'Only platform/ may use Capacitor.' },
          { group: ['**/service/**'], message: 'The local service must not become a part of the app.' },
          ...patterns,
        ],
      },
    ],
  },
})

/** Functions that do not exist on iOS 15.5 or in Android web view 108, the oldest browsers that the app supports. */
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
          message:
            'iPhones before iOS 16.4 cannot load a file that contains a regular expression with a lookbehind.',
        },
        {
          selector: `MemberExpression[property.name=/^(${newerFunctions.join('|')})$/]`,
          message: 'The oldest supported phones do not have this function.',
        },
        {
          selector: 'MemberExpression[object.name="AbortSignal"][property.name=/^(any|timeout)$/]',
          message: 'The oldest supported phones do not have this function.',
        },
        {
          selector:
            'ExpressionStatement > AwaitExpression > CallExpression[callee.name=/^(showConfirm|askNoticeConfirm)$/]',
          message: 'Use the result: the user may have tapped “cancel”.',
        },
      ],
    },
  },
  ...layerRules,
  communityRules('**/*.{ts,vue}', []),
  communityRules('{views,shared}/**/*.{ts,vue}', [
    { group: ['**/views/**'], message: 'Views do not import from each other: move shared code to shared/.' },
    { group: ['**/host/**'], message: 'Views must not depend on the page that shows the community.' },
  ]),
  {
    files: ['src/{pages/index,components/feed}/**/*.{ts,vue}'],
    rules: {
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          name: '@/api',
          message:
            'This would load the calls of all pages when the app starts: import from api/calls/ instead.',
        },
      ],
    },
  },
  prettier,
)
