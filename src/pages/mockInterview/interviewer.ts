import { onUnmounted, ref } from 'vue'

export interface Voice { english: boolean, /** 0 a man, 1 a woman. */ sex: 0 | 1 }

/**
 * Somebody who asks: with the voice of the device, and with words that appear as they are said. Where there is no voice,
 * the words do.
 */
export function useInterviewer() {
  const text = ref('')
  const speaking = ref(false)
  /** Says the rest at once. */
  let skip = () => {}
  const synthesis = globalThis.speechSynthesis
  // The first question for them only has them loaded.
  synthesis?.getVoices()

  function speak(words: string, { english, sex }: Voice, ended: () => void) {
    const language = english ? 'en' : 'zh'
    const voice = synthesis?.getVoices().find(({ lang }) => lang.startsWith(language))
    if (!voice)
      return false
    const utterance = new SpeechSynthesisUtterance(words)
    Object.assign(utterance, { voice, lang: voice.lang, pitch: sex ? 1.1 : 0.8, onend: ended, onerror: ended })
    synthesis.speak(utterance)
    return true
  }

  /** Ends when the words are said, and never where the page is left before. */
  function say(words: string, voice: Voice) {
    skip()
    text.value = ''
    speaking.value = true
    const pieces = voice.english ? words.match(/\S+\s*/g) ?? [] : [...words]
    return new Promise<void>((done) => {
      let typed = false
      let spoken = false
      let timer: ReturnType<typeof setTimeout>
      const end = () => {
        clearTimeout(timer)
        synthesis?.cancel()
        text.value = words
        speaking.value = false
        skip = () => {}
        done()
      }
      const type = () => {
        text.value += pieces.shift() ?? ''
        if (pieces.length) {
          timer = setTimeout(type, voice.english ? 300 : 180)
          return
        }
        typed = true
        if (spoken)
          return end()
        // Some devices forget to say that they have ended.
        timer = setTimeout(end, words.length * 150 + 3000)
      }
      skip = end
      spoken = !speak(words, voice, () => {
        spoken = true
        if (typed && speaking.value)
          end()
      })
      type()
    })
  }

  onUnmounted(() => {
    skip = () => {}
    synthesis?.cancel()
  })
  return { text, speaking, say, skip: () => skip() }
}
