import antfu from '@antfu/eslint-config'

export default antfu({
  vue: true,
  typescript: true,
  unocss: false,
  ignores: ['dist', 'data', 'public', '**/*.json', '**/*.md'],
}, {
  rules: {
    'antfu/if-newline': 'off',
    'antfu/top-level-function': 'off',
    'no-console': 'off',
    'node/prefer-global/buffer': 'off',
    'node/prefer-global/process': 'off',
    'ts/method-signature-style': 'off',
    'vue/component-name-in-template-casing': 'off',
    'vue/max-attributes-per-line': 'off',
    'vue/no-restricted-html-elements': ['error', { element: 'form', message: 'Enter sends a van-form only.' }],
    'vue/singleline-html-element-content-newline': 'off',
  },
})
