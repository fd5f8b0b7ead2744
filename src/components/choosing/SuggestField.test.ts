import { expect, it } from 'vitest'
import { createApp, h, ref } from 'vue'
import { lookups } from '@/common/lookups'
import { openApp } from '../../../tests/kit'
import SuggestField from './SuggestField.vue'

/** Puts one field on the page of the running app. */
async function field(props: Partial<InstanceType<typeof SuggestField>['$props']> = {}) {
  const app = await openApp('/pages/index/webview')
  const text = ref('')
  const place = document.body.appendChild(document.createElement('div'))
  createApp(() =>
    h(SuggestField, {
      'lookup': lookups.schools,
      'placeholder': '学校',
      'modelValue': text.value,
      'onUpdate:modelValue': value => (text.value = value!),
      ...props,
    }),
  ).mount(place)
  return { ...app, text }
}

it('suggests what the server knows, and takes what is tapped', async () => {
  const { type, tap, sees, misses, text } = await field()
  await type('学校', '(*')
  await sees('没有找到相关内容')
  await type('学校', '清华')
  await tap('清华大学')
  expect(text.value).toBe('清华大学')
  await misses('清华大学')
  await type('学校', '武汉')
  await sees('武汉大学')
  text.value = '北京大学'
  await misses('武汉大学')
})

it('shows only what belongs to the newest text, and what was typed where nothing is known', async () => {
  const answers: Record<string, (names: string[]) => void> = {}
  const lookup = (text: string) =>
    new Promise<{ value: string }[]>(answer => (answers[text] = names => answer(names.map(value => ({ value })))))
  const { type, tap, sees, misses, text } = await field({ lookup, freeText: true })
  const asked = (wanted: string) => expect.poll(() => answers[wanted]).toBeTruthy()
  await type('学校', '北')
  await asked('北')
  await type('学校', '北京')
  await asked('北京')
  answers.北京(['北京大学'])
  await sees('北京大学')
  answers.北(['东北大学'])
  await misses('东北大学')
  await type('学校', '我的学校')
  await asked('我的学校')
  answers.我的学校([])
  await tap('我的学校')
  expect(text.value).toBe('我的学校')
})
