/*
 * Sets the lint rules for the app, its server, scripts and tests, with two rules of its own. One
 * keeps imports between the folders of src going downwards, the other compares screen files with
 * the table of routes in both directions. Both rest on the list of floors, which also supplies the
 * file patterns of the entries that switch them on, so a new folder takes part once it is listed
 * there.
 */
import { existsSync, readFileSync } from 'node:fs'
import { dirname, join, relative, sep } from 'node:path'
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
/**
 * Whatever floor stands last counts as the areas, so a floor added after it would take over their
 * rules.
 */
const areas = floors.at(-1)
const source = join(import.meta.dirname, 'src')

/**
 * Gives api for src/api/system.ts, the file's own name for one directly in src, and two dots for
 * one outside.
 */
const folderOf = file => relative(source, file).split(sep)[0]
/**
 * An unknown folder gets -1 and so lies below every floor: importing from it is not reported.
 */
const floorOf = folder => floors.findIndex(folders => folders.includes(folder))

/** Follows imports by their alias and by relative paths alike. */
const house = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      above: 'A file imports only from its own floor or from those below it.',
      area: 'An area of screens takes nothing from another: what both need belongs in components or mixins.',
    },
  },
  create(context) {
    const own = folderOf(context.filename)
    function check({ source: path }) {
      // Lets through what has no fixed path, such as an export without a source or an import() of
      // a computed one, and the names of packages.
      if (typeof path?.value !== 'string' || !/^(@\/|\.)/.test(path.value)) return
      const file = path.value.startsWith('@/')
        ? join(source, path.value.slice(2))
        : join(dirname(context.filename), path.value)
      // A util file (floor 1) that imports from api (floor 3) is reported as above. Folders that
      // share a floor, such as config and util, may use each other, except the areas: crm may not
      // import from member.
      const other = folderOf(file)
      if (floorOf(other) > floorOf(own)) context.report({ node: path, messageId: 'above' })
      else if (other !== own && areas.includes(other)) context.report({ node: path, messageId: 'area' })
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    }
  },
}

/**
 * Besides being linted, this table is read as plain text by routesIn, which relies on its layout:
 * an area's name after two spaces, and its routes up to the first closing bracket.
 */
const screenTable = join(source, 'config/screens.ts')

/** The routes of an area, as their table lists them. */
const routesIn = area =>
  readFileSync(screenTable, 'utf8')
    .split(new RegExp(`^  '?${area}'?: \\[`, 'm'))[1]
    ?.split(']')[0] ?? ''

/** A screen's route is its file's path: whoever adds the one is told of the other. */
const screens = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      unlisted:
        'A screen needs its route in src/config/screens.ts; parts of screens lie in a components folder.',
      missing: 'There is no screen src/{{ file }}.',
    },
  },
  create(context) {
    // In the table itself the question is turned round: each route must have its file. Every other
    // file is asked whether it has its route.
    if (context.filename === screenTable)
      return {
        'VariableDeclarator[id.name="routes"] Property'({ key, value }) {
          // The entry crmPage/crmPage under crm/pages stands for
          // src/crm/pages/crmPage/crmPage.vue.
          for (const name of value.elements) {
            const file = `${key.name ?? key.value}/${name.value}.vue`
            if (!existsSync(join(source, file)))
              context.report({ node: name, messageId: 'missing', data: { file } })
          }
        },
      }
    const path = relative(source, context.filename).split(sep).join('/')
    // Splits crm/pages/crmPage/crmPage.vue into the area crm/pages and the name crmPage/crmPage. A
    // file outside a pages folder matches nothing, finds no routes and is reported as unlisted.
    const [, area, name] = /^((?:\w+\/)?pages)\/(.+)\.vue$/.exec(path) ?? []
    return {
      Program: node =>
        routesIn(area).includes(`'${name}'`) || context.report({ node, messageId: 'unlisted' }),
    }
  },
}

/**
 * The entries below register this under its own name, which is the prefix of the rules they switch
 * on.
 */
const pellarin = { rules: { house, screens } }

/** What has a better way of its own. */
const restricted = [
  {
    selector: 'ImportSpecifier[imported.name="defineAsyncComponent"]',
    message: 'lazyPart asks again for what did not come for want of a line.',
  },
  {
    selector:
      'ImportDeclaration[source.value="@/shell/stack"] ImportSpecifier[imported.name=/^(openScreen|redirectTo|reLaunch|switchTab)$/]',
    message: 'util/navigate opens screens, and knows their routes.',
  },
  {
    selector: ':matches(Literal[value=/^.static./], TemplateElement:first-child[value.raw=/^.static./])',
    message: 'The app may stand in a folder: its pictures follow import.meta.env.BASE_URL.',
  },
]

/**
 * Where several entries fit a file, the later one replaces a rule's options and does not add to
 * them. That is why the entry for .ts files repeats the restricted list before its own selector,
 * which catches calls of t outside any function. Prettier comes last to switch off rules of format
 * that the sets before it switched on.
 */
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
    ignores: ['src/shell/**', '**/*.test.ts'],
    rules: {
      'no-restricted-syntax': ['error', ...restricted],
    },
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['src/shell/**', '**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        ...restricted,
        {
          selector: 'CallExpression[callee.name="t"]:not(:function *)',
          message: 'Texts are asked for when they are shown: the language may have changed since the start.',
        },
      ],
    },
  },
  {
    files: floors.at(-1).map(folder => `src/${folder}/**/*.vue`),
    rules: { 'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }] },
  },
  {
    files: ['scripts/**', 'server/**', 'bench/**', 'e2e/**'],
    rules: { 'no-console': 'off' },
  },
  {
    files: ['{src,server,e2e}/**/*.ts', 'src/**/*.vue'],
    languageOptions: {
      parserOptions: {
        project: ['tsconfig.json', 'tsconfig.node.json'],
        tsconfigRootDir: import.meta.dirname,
        extraFileExtensions: ['.vue'],
      },
    },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  {
    files: floors.flat().map(folder => `src/${folder}/**`),
    ignores: ['**/*.test.ts'],
    plugins: { pellarin },
    rules: { 'pellarin/house': 'error' },
  },
  {
    files: [...areas.map(folder => `src/${folder}/**/*.vue`), 'src/config/screens.ts'],
    ignores: ['**/components/**'],
    plugins: { pellarin },
    rules: { 'pellarin/screens': 'error' },
  },
  prettier,
)
