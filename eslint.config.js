import antfu from '@antfu/eslint-config'

const downwards = 'Imports run downwards only: pages → components → common → platform.'

/** Forbids files of a folder to import what stands above them. */
const below = (files, ...above) => ({
  files,
  ignores: ['**/*.test.ts'],
  rules: { 'no-restricted-imports': ['error', { patterns: [{ group: above, message: downwards }] }] },
})

/** A line ends before 120 characters, unless a text makes it longer: see `longTexts`, too. */
const whole = {
  code: 120,
  ignoreStrings: true,
  ignoreTemplateLiterals: true,
  ignoreUrls: true,
  ignoreRegExpLiterals: true,
}

/** Beyond 160 characters only a line goes on that is one long text, with little else beside it. */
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

/** What a page does after a wait must not move the user who has gone on by then. */
const navigation = {
  name: '@/platform/pages',
  importNames: ['goBack', 'replacePage', 'returnTo'],
  message: 'Take it from useNavigation(): after a wait the user may be elsewhere.',
}

/** The same for views, which must not move the user either. */
const views = (files, message) => ({
  files,
  rules: {
    'no-restricted-imports': ['error', { paths: [navigation], patterns: [{ group: ['@/pages/*', '@server/*'], message }] }],
  },
})

const layers = [
  below(['domain/**'], '@/*', '@server/*'),
  below(['server/**'], '@/*'),
  below(['src/platform/**'], '@/common/*', '@/components/*', '@/pages/*', '@server/*'),
  below(['src/common/**'], '@/components/*', '@/pages/*', '@server/*'),
  views(['src/components/**/*.vue'], downwards),
  views(['src/pages/**/*.vue'], 'No page imports another: what two need lives in components or common.'),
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
    'vue/no-restricted-html-elements': ['error', { element: 'form', message: 'Enter sends a van-form only.' }],
  },
}, {
  files: ['**/*.{ts,js,vue}'],
  plugins: { velto: { rules: { 'long-texts': longTexts } } },
  rules: { 'velto/long-texts': 'error' },
}, {
  files: ['**/*.{ts,js}'],
  rules: { 'style/max-len': ['error', whole] },
}, {
  files: ['**/*.vue'],
  rules: { 'vue/max-len': ['error', { ...whole, template: 120, ignoreHTMLAttributeValues: true, ignoreHTMLTextContents: true }] },
}, {
  // One long text must not stop the server for everybody: expressions take a time that grows with the text only.
  files: ['{domain,server}/**/*.ts'],
  ignores: ['**/*.test.ts', 'server/steps/**'],
  rules: { 'regexp/no-super-linear-move': 'error' },
}, ...layers)
