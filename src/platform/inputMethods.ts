import { useEventListener } from '@vueuse/core'
import { nextTick } from 'vue'

// Support for input methods (IME), by which Chinese is typed: letters are composed until the user picks a word.

/** Whether the input method handles this key, e.g. Escape to cancel a word. Safari only signals it by key code 229. */
export const isForInputMethod = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229

/**
 * Vant's fields ignore input while a word is being composed. If the clear button (×) removes that word, no event ends
 * the composition, and the field would ignore everything typed afterwards.
 */
export function endClearedComposition() {
  useEventListener('touchstart', ({ target }) => {
    if ((target as Element).closest('.van-field__clear'))
      Object.assign(document.activeElement!, { composing: false })
  }, { capture: true, passive: true })
}

/** Converts full-width characters, such as １, ＠ and 。, in fields for numbers and email addresses. */
export function normalizeFullWidth() {
  useEventListener('input', (event) => {
    const field = event.target as HTMLInputElement
    const isComposing = (event as InputEvent).inputType?.endsWith('CompositionText')
    if (isComposing || !field.matches('[type=tel], [type=email], [inputmode], [autocomplete=username]'))
      return
    const normalized = field.value.normalize('NFKC').replaceAll('。', '.')
    if (normalized === field.value)
      return
    const { selectionStart: caret } = field
    field.value = normalized
    // Fields of type email don't have a caret position.
    if (caret !== null)
      field.setSelectionRange(caret, caret)
  }, { capture: true })
}

/** Completes a word that is still being composed, which the browser's back button would otherwise discard. */
export async function endComposition() {
  const field = document.activeElement
  if (field?.matches('input, textarea, [contenteditable=true]'))
    (field as HTMLElement).blur()
  await nextTick()
}
