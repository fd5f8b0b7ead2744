/*
 * Mounts the field by itself, with a ref as its model, so that tests see both the list on the
 * screen and the chosen text. One test uses the server's schools, the other a lookup that it
 * answers by hand.
 */
import { expect, it } from 'vitest'
import { createApp, h, ref } from 'vue'
import { lookups } from '@/common/lookups'
import { openApp } from '../../../tests/kit'
import SuggestField from './SuggestField.vue'

/** Mounts a field on a page of the app. */
async function field(props: Partial<InstanceType<typeof SuggestField>['$props']> = {}) {
  const app = await openApp('/pages/index/webview')
  const text = ref('')
  const root = document.body.appendChild(document.createElement('div'))
  createApp(() =>
    h(SuggestField, {
      'lookup': lookups.schools,
      'placeholder': '学校',
      'modelValue': text.value,
      'onUpdate:modelValue': value => (text.value = value!),
      ...props,
    }),
  ).mount(root)
  return { ...app, text }
}

it('shows suggestions from the server, and puts the tapped one into the field', async () => {
  const { type, tap, sees, misses, text } = await field()
  // Characters with a meaning in search patterns must lead to an empty result, not to an error.
  await type('学校', '(*')
  await sees('没有找到相关内容')
  await type('学校', '清华')
  await tap('清华大学')
  expect(text.value).toBe('清华大学')
  await misses('清华大学')
  await type('学校', '武汉')
  await sees('武汉大学')
  // A value set by the parent, without typing, also has to close the open suggestions.
  text.value = '北京大学'
  await misses('武汉大学')
})

it('ignores the response for an older text, and offers the typed text if nothing was found', async () => {
  // Keeps the resolver of each request under its text, so that the test can choose the order of
  // the responses.
  const respond: Record<string, (names: string[]) => void> = {}
  const lookup = (text: string) =>
    new Promise<{ value: string }[]>(resolve => (respond[text] = names => resolve(names.map(value => ({ value })))))
  const { type, tap, sees, misses, text } = await field({ lookup, freeText: true })
  // The request may start some time after typing, and until then there is no resolver to call.
  const isRequested = (text: string) => expect.poll(() => respond[text]).toBeTruthy()
  await type('学校', '北')
  await isRequested('北')
  await type('学校', '北京')
  await isRequested('北京')
  respond.北京(['北京大学'])
  await sees('北京大学')
  // The answer for '北' comes after that for '北京', and would replace the newer suggestions if it
  // were accepted.
  respond.北(['东北大学'])
  await misses('东北大学')
  await type('学校', '我的学校')
  await isRequested('我的学校')
  respond.我的学校([])
  await tap('我的学校')
  expect(text.value).toBe('我的学校')
})
