import antfu from '@antfu/eslint-config'

const downwards = 'Only import from lower layers: pages → components → common → platform.'

/** Forbids files to import from the folders above them. */
const restrict = (files, ...above) => ({
  files,
  ignores: ['**/*.test.ts'],
  rules: { 'no-restricted-imports': ['error', { patterns: [{ group: above, message: downwards }] }] },
})

/** Lines have at most 120 characters. Long strings are excepted, but limited by `longTexts`. */
const maxLength = {
  code: 120,
  ignoreStrings: true,
  ignoreTemplateLiterals: true,
  ignoreUrls: true,
  ignoreRegExpLiterals: true,
}

/** A line of more than 160 characters must consist of one long string, and 80 other characters at most. */
const longTexts = {
  create({ sourceCode, report }) {
    const texts = []
    const message = 'Only one long text may make a line longer than 160 characters.'
    return {
      'Literal, TemplateLiteral': ({ loc }) => texts.push(loc),
      'Program:exit': ({ loc }) => {
        for (let line = loc.start.line; line <= loc.end.line; line++) {
          const { length } = sourceCode.lines[line - 1]
          const within = ({ start, end }) =>
            start.line > line || end.line < line
              ? 0
              : (end.line > line ? length : end.column) - (start.line < line ? 0 : start.column)
          if (length > 160 && length - Math.max(0, ...texts.map(within)) > 80)
            report({ loc: { line, column: 160 }, message })
        }
      },
    }
  },
}

/**
 * After waiting for a reply, a view must not navigate if the user has already left the page. `useNavigation()` takes
 * care of that.
 */
const navigation = {
  name: '@/platform/pages',
  importNames: ['goBack', 'replacePage', 'returnTo'],
  message: 'Use useNavigation(): after an await, the user may have left the page.',
}

/** The import rules for components and pages. */
const views = (files, message) => ({
  files,
  rules: {
    'no-restricted-imports': ['error', { paths: [navigation], patterns: [{ group: ['@/pages/*', '@server/*'], message }] }],
  },
})

const layers = [
  restrict(['domain/**'], '@/*', '@server/*'),
  restrict(['server/**'], '@/*'),
  restrict(['src/platform/**'], '@/common/*', '@/components/*', '@/pages/*', '@server/*'),
  restrict(['src/common/**'], '@/components/*', '@/pages/*', '@server/*'),
  views(['src/components/**/*.vue'], downwards),
  views(['src/pages/**/*.vue'], 'Pages must not import each other: move shared code to components or common.'),
]

export default antfu({
  vue: true,
  typescript: true,
  unocss: false,
  ignores: ['dist', 'data', 'public', '**/*.json', '**/*.md'],
}, {
  rules: {
    'antfu/top-level-function': 'off',
    'no-console': 'off',
    'node/prefer-global/buffer': 'off',
    'node/prefer-global/process': 'off',
    'ts/method-signature-style': 'off',
    'vue/max-attributes-per-line': 'off',
    'vue/no-restricted-html-elements': ['error', { element: 'form', message: 'Use van-form: the Enter key only submits that.' }],
  },
}, {
  files: ['**/*.{ts,js,vue}'],
  plugins: { velto: { rules: { 'long-texts': longTexts } } },
  rules: { 'velto/long-texts': 'error' },
}, {
  files: ['**/*.{ts,js}'],
  rules: { 'style/max-len': ['error', maxLength] },
}, {
  files: ['**/*.vue'],
  rules: { 'vue/max-len': ['error', { ...maxLength, template: 120, ignoreHTMLAttributeValues: true, ignoreHTMLTextContents: true }] },
}, {
  // Regular expressions must run in linear time, as a long text could otherwise block the server.
  files: ['{domain,server}/**/*.ts'],
  ignores: ['**/*.test.ts', 'server/steps/**'],
  rules: { 'regexp/no-super-linear-move': 'error' },
}, ...layers)
