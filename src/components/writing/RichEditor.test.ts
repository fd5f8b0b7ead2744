/*
 * Mounts the editor on a real document and follows its HTML both ways: `text` feeds `modelValue`,
 * and each update event writes back to it. The first test edits, undoes and clears through the
 * component. The second calls `startEditing` directly and looks at what a paste would insert.
 */
import { waitFor } from '@testing-library/dom'
import { expect, it } from 'vitest'
import { createApp, h, ref } from 'vue'
import { dialogs } from '@/platform/dialogs'
import { startEditing } from './richEditing'
import RichEditor from './RichEditor.vue'

it('emits sanitized HTML, accepts it unchanged, and can undo', async () => {
  const stored = '<p>第一 &amp; 二</p><ul><li>甲</li><li class="ql-indent-1">子</li><li style="text-align: center;">乙</li></ul><ol><li>丙</li></ol>'
  // Other programs use nested lists.
  const text = ref(`${stored.replace('</li><li class="ql-indent-1">子</li>', '<ul><li>子</li></ul></li>')}<script>alert(1)</script>`)
  document.body.innerHTML = '<div></div>'
  createApp(() =>
    h(RichEditor, {
      'modelValue': text.value,
      'onUpdate:modelValue': (html?: string | null) => (text.value = html!),
    }),
  ).mount(document.body.firstElementChild!)
  const field = await waitFor(() => document.querySelector<HTMLElement>('.ql-editor li')!.closest<HTMLElement>('.ql-editor')!)
  // Mounting alone emits nothing, so the script is still in `text` until the first edit.
  expect(text.value).toContain('script')
  // A browser that translates the page would replace the user's text.
  expect(field.getAttribute('translate')).toBe('no')

  field.querySelector('p')!.textContent = '改过'
  await waitFor(() => expect(text.value).toBe(stored.replace('第一 &amp; 二', '改过')))
  document.querySelector<HTMLElement>('[aria-label=撤销]')!.click()
  // Undo leads back to the cleaned form with a flat list, not to the HTML that was passed in.
  await waitFor(() => expect(text.value).toBe(stored))
  document.querySelector<HTMLElement>('[aria-label=清空]')!.click()
  await waitFor(() => expect(text.value).toBe(''))
})

it('pasted pictures from other sites are removed, as they couldn\'t be saved', () => {
  const editor = startEditing(document.createElement('div'), '', () => {})
  const html = '<p>两轮面试<img src="https://elsewhere.example/1.png"><img src="/file/images/own.png"></p>'
  // The picture matcher drops only the foreign address, and tells the user with a message.
  expect(editor.clipboard.convert({ html }).ops).toEqual([{ insert: '两轮面试' }, { insert: { image: '/file/images/own.png' } }])
  expect(dialogs.notice?.text).toContain('图片不会保存')
})
