import { useEventListener } from '@vueuse/core'
import { nextTick } from 'vue'

/** What those rely on who choose each word from its letters. */

/** A key that an input method takes, such as Escape that drops a word. Safari says so by the code alone. */
export const isForInputMethod = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229

/** A word that × takes away never ends. Vant's field would wait for that, and not hear what is typed next. */
export function endClearedComposition() {
  useEventListener('touchstart', ({ target }) => {
    if ((target as Element).closest('.van-field__clear'))
      Object.assign(document.activeElement!, { composing: false })
  }, { capture: true, passive: true })
}

/** Many input methods write digits, ＠ and 。 as wide as words. No number and no address has such. */
export function normalizeFullWidth() {
  useEventListener('input', (typing) => {
    const field = typing.target as HTMLInputElement
    const isOpen = (typing as InputEvent).inputType?.endsWith('CompositionText')
    if (isOpen || !field.matches('[type=tel], [type=email], [inputmode], [autocomplete=username]'))
      return
    const plain = field.value.normalize('NFKC').replaceAll('。', '.')
    if (plain === field.value)
      return
    const { selectionStart: caret } = field
    field.value = plain
    // Fields for addresses alone don't tell it.
    if (caret !== null)
      field.setSelectionRange(caret, caret)
  }, { capture: true })
}

/** The browser's own back button leaves a word open, which would be lost with its page. A tap elsewhere ends it. */
export async function endComposition() {
  const place = document.activeElement
  if (place?.matches('input, textarea, [contenteditable=true]'))
    (place as HTMLElement).blur()
  await nextTick()
}
