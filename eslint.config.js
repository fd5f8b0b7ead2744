import antfu from '@antfu/eslint-config'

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
})
