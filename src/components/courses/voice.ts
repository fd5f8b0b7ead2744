import type { Ref } from 'vue'
import { useEventListener } from '@vueuse/core'
import { onScopeDispose, ref, watch } from 'vue'

/** English phrases and sentences. A single English word is read with its Chinese sentence. */
const english = /(^\P{Script=Han}+$|[a-z][\w'’]*(?:[ ,.?!"-]+[a-z\d][\w'’]*)+[.?!]?)/iu

/**
 * Reads the captions of a video aloud with the device's voice, if it has one for Chinese. The video waits for the
 * voice, so that both stay in sync.
 */
export function useVoice(video: Ref<HTMLVideoElement | null>, speed: Ref<number>) {
  const synthesis = globalThis.speechSynthesis as SpeechSynthesis | undefined
  const hasVoice = ref(false)
  const reads = ref(true)
  const speaks = (language: RegExp) => !!synthesis?.getVoices().some(({ lang }) => language.test(lang))
  const findVoice = () => hasVoice.value = speaks(/^zh|^cmn/i)
  findVoice()
  useEventListener(synthesis, 'voiceschanged', findVoice)

  let utterance: SpeechSynthesisUtterance | undefined
  let timeout: ReturnType<typeof setTimeout> | undefined

  function resume() {
    utterance = undefined
    clearTimeout(timeout)
    if (video.value)
      video.value.playbackRate = speed.value
  }
  function stop() {
    synthesis?.cancel()
    resume()
  }

  function say(text: string) {
    if (!hasVoice.value || !reads.value || !text || video.value?.paused)
      return
    // English parts need an English voice. Without one they are left out.
    const parts = text
      .split(english)
      .map((part, place) => ({ part, lang: place % 2 ? 'en-US' : 'zh-CN' }))
      .filter(({ part, lang }) => /[\p{L}\d]/u.test(part) && (lang === 'zh-CN' || speaks(/^en/i)))
      .map(({ part, lang }) => Object.assign(new SpeechSynthesisUtterance(part), { lang, rate: speed.value }))
    const last = parts.at(-1)
    if (!last)
      return
    last.onend = last.onerror = () => {
      if (utterance === last)
        resume()
    }
    utterance = last
    parts.forEach(part => synthesis!.speak(part))
  }

  /** Called when the video reaches the next caption. */
  function read(text: string) {
    const before = utterance
    if (!before)
      return say(text)
    // Stops the video until the last caption was read. Some voices never report that, so the wait is limited.
    video.value!.playbackRate = 0
    const next = () => {
      if (utterance !== before)
        return
      stop()
      say(text)
    }
    before.onend = before.onerror = next
    timeout = setTimeout(next, 6000)
  }

  watch(speed, () => video.value && !utterance && (video.value.playbackRate = speed.value))
  watch(reads, on => on || stop())
  onScopeDispose(stop)
  return { hasVoice, reads, read, stop }
}
