import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import prettier from 'eslint-config-prettier'
import globals from 'globals'

// The floors of the house, from the ground up: a folder may import from its own floor and those before it.
const floors = [
  ['shell'],
  ['config', 'util'],
  ['common'],
  ['api'],
  ['store'],
  ['mixins'],
  ['components'],
  ['pages', 'crm', 'tallwick', 'qwAssistant', 'member'],
]

const floorRules = floors.slice(0, -1).flatMap((folders, level) => {
  const above = floors.slice(level + 1).flat()
  return {
    files: folders.map(folder => `src/${folder}/**`),
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              group: above.flatMap(folder => [`@/${folder}`, `@/${folder}/**`]),
              message: 'A file imports only from its own floor or from those below it.',
            },
          ],
        },
      ],
    },
  }
})

export default ts.config(
  { ignores: ['dist', 'public', 'node_modules'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  {
    languageOptions: {
      globals: { ...globals.browser, ...globals.node },
      parserOptions: { parser: ts.parser },
    },
    rules: {
      'no-console': ['error', { allow: ['warn', 'error'] }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      'vue/require-default-prop': 'off',
      'vue/component-api-style': ['error', ['script-setup']],
      'vue/block-lang': ['error', { script: { lang: 'ts' } }],
      'vue/define-macros-order': [
        'error',
        { order: ['defineOptions', 'defineModel', 'defineProps', 'defineEmits', 'defineSlots'] },
      ],
    },
  },
  {
    files: ['src/**'],
    ignores: ['src/shell/**'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'ImportSpecifier[imported.name="defineAsyncComponent"]',
          message: 'lazyPart asks again for what did not come for want of a line.',
        },
      ],
    },
  },
  {
    files: ['scripts/**', 'server/**', 'bench/**', 'e2e/**'],
    rules: { 'no-console': 'off' },
  },
  ...floorRules,
  prettier,
)
