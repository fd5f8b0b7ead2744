import type { Ref } from 'vue'
import { useEventListener } from '@vueuse/core'
import { onScopeDispose, ref, watch } from 'vue'

/** Phrases and sentences in English; a single word belongs to its Chinese sentence. */
const english = /(^\P{Script=Han}+$|[a-z][\w'’]*(?:[ ,.?!"-]+[a-z\d][\w'’]*)+[.?!]?)/iu

/**
 * The device's own voice reads the captions of a film, where it has one for Chinese. The film waits for it: however
 * fast or slow a voice is, it speaks of what is shown.
 */
export function useVoice(video: Ref<HTMLVideoElement | null>, speed: Ref<number>) {
  const synthesis = globalThis.speechSynthesis as SpeechSynthesis | undefined
  const hasVoice = ref(false)
  const reads = ref(true)
  const speaks = (language: RegExp) => !!synthesis?.getVoices().some(({ lang }) => language.test(lang))
  const find = () => hasVoice.value = speaks(/^zh|^cmn/i)
  find()
  useEventListener(synthesis, 'voiceschanged', find)

  let words: SpeechSynthesisUtterance | undefined
  let waits: ReturnType<typeof setTimeout> | undefined

  function goOn() {
    words = undefined
    clearTimeout(waits)
    if (video.value)
      video.value.playbackRate = speed.value
  }
  function hush() {
    synthesis?.cancel()
    goOn()
  }

  function say(text: string) {
    if (!hasVoice.value || !reads.value || !text || video.value?.paused)
      return
    // English is read by a voice of its own, or left to be read on the screen.
    const parts = text
      .split(english)
      .map((part, place) => ({ part, lang: place % 2 ? 'en-US' : 'zh-CN' }))
      .filter(({ part, lang }) => /[\p{L}\d]/u.test(part) && (lang === 'zh-CN' || speaks(/^en/i)))
      .map(({ part, lang }) => Object.assign(new SpeechSynthesisUtterance(part), { lang, rate: speed.value }))
    const last = parts.at(-1)
    if (!last)
      return
    last.onend = last.onerror = () => {
      if (words === last)
        goOn()
    }
    words = last
    parts.forEach(part => synthesis!.speak(part))
  }

  /** The film has come to the next sentence. */
  function read(text: string) {
    const before = words
    if (!before)
      return say(text)
    // It stands still while the last one is finished; voices that forget to say so are not waited for.
    video.value!.playbackRate = 0
    const next = () => {
      if (words !== before)
        return
      hush()
      say(text)
    }
    before.onend = before.onerror = next
    waits = setTimeout(next, 6000)
  }

  watch(speed, () => video.value && !words && (video.value.playbackRate = speed.value))
  watch(reads, on => on || hush())
  onScopeDispose(hush)
  return { hasVoice, reads, read, hush }
}
