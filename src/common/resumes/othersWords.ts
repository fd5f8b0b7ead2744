import type { SectionKey } from '@domain/resumes/sections'
import type { Ref } from 'vue'
import { sentences, share, withoutSentences } from '@domain/resumes/borrowed'
import { isEmptyHtml } from '@domain/richText'
import { computed, ref, watch } from 'vue'
import { onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'

/**
 * Tells an owner's words in the text of an entry from those of its sample (`borrowed`) and of examples beside the
 * editor, and takes what the writing assistant has written.
 */
export function useOthersWords(
  { section, entry, borrowed }: { section: SectionKey, entry: string, borrowed: string },
  form: Ref<{ html: string }>,
  changed: Ref<boolean>,
) {
  // Phones drop the page behind the assistant.
  const before = storage.get('othersWords')
  const isKept = before && before.entry === entry && changed.value
  const others = ref({ entry, examples: isKept ? before.examples : borrowed })
  watch(others, now => storage.set('othersWords', { ...now }), { deep: true, immediate: true })

  function add(text: string) {
    const { html } = form.value
    form.value.html = isEmptyHtml(html) ? text : html + text
  }

  /** Improved wording replaces its original, anything else is added below. Answers whether it stands at the end. */
  function takeWritten() {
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
  const beginsWritten = takeWritten()
  onShow(takeWritten)

  /** The text without its examples. */
  const ownText = () => withoutSentences(form.value.html, others.value.examples)
  return {
    /** Whoever comes here wants to see what the assistant has added. */
    beginsWritten,
    isExample: computed(() => !!others.value.examples && share(form.value.html, others.value.examples, section)),
    ownText,
    addExample(text: string) {
      add(text)
      others.value.examples += text
    },
  }
}
