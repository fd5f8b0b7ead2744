import { useEventListener } from '@vueuse/core'
import { nextTick } from 'vue'

/** What those rely on who choose each word from its letters. */

/** A key that an input method takes, such as Escape that drops a word. Safari says so by the code alone. */
export const isForInputMethod = ({ isComposing, keyCode }: KeyboardEvent) => isComposing || keyCode === 229

/** A word that × takes away never ends. Vant's field would wait for that, and not hear what is typed next. */
export function endClearedWords() {
  useEventListener('touchstart', ({ target }) => {
    if ((target as Element).closest('.van-field__clear'))
      Object.assign(document.activeElement!, { composing: false })
  }, { capture: true, passive: true })
}

/** The browser's own back button leaves a word open, which would be lost with its page. A tap elsewhere ends it. */
export async function endOpenWord() {
  const place = document.activeElement
  if (place?.matches('input, textarea, [contenteditable=true]'))
    (place as HTMLElement).blur()
  await nextTick()
}
