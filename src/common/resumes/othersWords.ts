import type { SectionKey } from '@domain/resumes/sections'
import type { Ref } from 'vue'
import { share, withoutSentences } from '@domain/resumes/borrowed'
import { isEmptyHtml } from '@domain/richText'
import { computed, ref, watch } from 'vue'
import { onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'

/**
 * Tells an owner's words in the text of an entry from those of its sample (`borrowed`), of examples beside the editor
 * and of the writing assistant, and takes what the assistant has written.
 */
export function useOthersWords(
  { section, entry, borrowed }: { section: SectionKey, entry: string, borrowed: string },
  form: Ref<{ html: string }>,
  changed: Ref<boolean>,
) {
  const others = ref({ entry, examples: borrowed, draft: '', told: '' })
  // Phones drop the page behind the assistant, and many save its draft before they tell it more.
  const before = storage.get('othersWords')
  if (before && before.entry === entry)
    others.value = { ...others.value, ...before, examples: changed.value ? before.examples : borrowed }
  watch(others, now => storage.set('othersWords', { ...now }), { deep: true, immediate: true })

  function add(text: string) {
    const { html } = form.value
    form.value.html = isEmptyHtml(html) ? text : html + text
  }

  /**
   * What it writes comes to what stands there, or takes the place of what it was made of: its last draft, told again.
   */
  function takeWritten() {
    const written = storage.get('writtenText')
    if (!written || written.entry !== entry)
      return
    storage.remove('writtenText')
    const { text, original, told = '' } = written
    const { examples, draft, told: before } = others.value
    const isRetold = before.split('<br>').every(line => told.includes(line))
    const replaced = [examples + (original ?? (isRetold ? draft : '')), told, text]
    form.value.html = replaced.reduce(withoutSentences, form.value.html)
    Object.assign(others.value, original === undefined ? { draft: text, told } : { draft: '', told: '' })
    add(text)
  }
  takeWritten()
  onShow(takeWritten)

  /** The text without its examples. */
  const ownText = () => withoutSentences(form.value.html, others.value.examples)
  return {
    isExample: computed(() => !!others.value.examples && share(form.value.html, others.value.examples, section)),
    ownText,
    addExample(text: string) {
      add(text)
      others.value.examples += text
    },
  }
}
