import type { SectionKey } from '@domain/resumes/sections'
import type { Ref } from 'vue'
import { haveCommonSentence, sentences, withoutSentences } from '@domain/resumes/borrowed'
import { isEmptyHtml } from '@domain/richText'
import { computed, ref, watch } from 'vue'
import { onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'

/**
 * Keeps track of copied sentences in the text of an entry: from its sample (`borrowed`) and from examples that the user
 * has added. Also inserts texts from the writing assistant.
 */
export function useCopiedText(
  { section, entry, borrowed }: { section: SectionKey, entry: string, borrowed: string },
  form: Ref<{ html: string }>,
  changed: Ref<boolean>,
) {
  // The browser may have unloaded the page while the assistant was open.
  const before = storage.get('othersWords')
  const isKept = before && before.entry === entry && changed.value
  const copied = ref({ entry, examples: isKept ? before.examples : borrowed })
  watch(copied, now => storage.set('othersWords', { ...now }), { deep: true, immediate: true })

  function add(text: string) {
    const { html } = form.value
    form.value.html = isEmptyHtml(html) ? text : html + text
  }

  /**
   * Inserts the text from the writing assistant, and removes the passage that it improves. The new text comes first if
   * that passage did, and is appended otherwise. Returns whether it was appended.
   */
  function insertWrittenText() {
    const written = storage.get('writtenText')
    if (!written || written.entry !== entry)
      return
    storage.remove('writtenText')
    const { text, original = '' } = written
    const isFirst = sentences(original).includes(sentences(form.value.html)[0])
    const rest = withoutSentences(form.value.html, original)
    form.value.html = (isFirst ? [text, rest] : [rest, text]).filter(part => !isEmptyHtml(part)).join('')
    return !isFirst
  }
  const isTextAppended = insertWrittenText()
  onShow(insertWrittenText)

  /** The text without copied sentences. */
  const ownText = () => withoutSentences(form.value.html, copied.value.examples)
  return {
    /** Whether a text from the assistant was just appended. The editor then scrolls to it. */
    isTextAppended,
    isExample: computed(() => {
      const { examples } = copied.value
      return !!examples && haveCommonSentence(form.value.html, examples, section)
    }),
    ownText,
    addExample(text: string) {
      add(text)
      copied.value.examples += text
    },
  }
}
