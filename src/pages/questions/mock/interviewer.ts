import { mockQuestions } from '@domain/questions/mockInterview'
import { onScopeDispose, ref } from 'vue'

interface Voice { english: boolean, /** 0 a man, 1 a woman. */ sex: 0 | 1 }

/** iPhones let a voice speak once it has been used in a tap. These words are none. */
export const wakeVoice = () => globalThis.speechSynthesis?.speak(new SpeechSynthesisUtterance(''))

/** How they greet whoever comes. */
export const prologue = (english: boolean, jobName = '') => english
  ? `Hello, and thank you for coming. I have ${mockQuestions} questions for you. Take your time before you answer.`
  : `你好，欢迎来面试${jobName}。我会问你${mockQuestions}个问题，想好了再回答。`

/**
 * Somebody who asks: with the voice of the device, and with words that appear as they are said. Where there is no
 * voice, the words do.
 */
export function useInterviewer() {
  const text = ref('')
  const speaking = ref(false)
  /** Says the rest at once. */
  let skip = () => {}
  let timer: ReturnType<typeof setTimeout> | undefined
  const synthesis = globalThis.speechSynthesis
  // The first question for them only has them loaded.
  synthesis?.getVoices()

  /** Which of its voices speaks a language best, the device knows itself. */
  function speak(words: string, { english, sex }: Voice, started: () => void, ended: () => void) {
    const language = english ? 'en-US' : 'zh-CN'
    if (!synthesis?.getVoices().some(({ lang }) => lang.startsWith(language.slice(0, 2))))
      return false
    const utterance = new SpeechSynthesisUtterance(words)
    Object.assign(utterance, { lang: language, pitch: sex ? 1.1 : 0.8, onstart: started, onend: ended, onerror: ended })
    synthesis.speak(utterance)
    return true
  }

  /** Ends when the words are said, and never where the page is left before. */
  function say(words: string, voice: Voice) {
    skip()
    text.value = ''
    speaking.value = true
    const pieces = voice.english ? words.match(/\S+\s*/g) ?? [] : [...words]
    const pace = voice.english ? 300 : 180
    const longest = pieces.length * pace + 3000
    return new Promise<void>((done) => {
      let typed = false
      let heard = false
      let comes = false
      let over = false
      const end = () => {
        // A voice that was cut off says so only when the next words are already being said.
        if (over)
          return
        over = true
        clearTimeout(timer)
        if (synthesis?.speaking || synthesis?.pending)
          synthesis.cancel()
        text.value = words
        speaking.value = false
        skip = () => {}
        done()
      }
      const type = () => {
        text.value += pieces.shift() ?? ''
        if (pieces.length) {
          timer = setTimeout(type, pace)
          return
        }
        typed = true
        if (!comes)
          return end()
        // A voice that hasn't begun by then won't. Others forget to say that they have ended.
        timer = setTimeout(() => heard ? timer = setTimeout(end, longest) : end(), 2000)
      }
      skip = end
      comes = speak(words, voice, () => heard = true, () => {
        comes = false
        if (typed && speaking.value)
          end()
      })
      type()
    })
  }

  /** Falls silent while nobody listens, and goes on afterwards. */
  const pause = (on: boolean) => synthesis?.[on ? 'pause' : 'resume']?.()

  onScopeDispose(() => {
    clearTimeout(timer)
    pause(false)
    speaking.value = false
    synthesis?.cancel()
  })
  return { text, speaking, say, pause, skip: () => skip() }
}
