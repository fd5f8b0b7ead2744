import { questionsPerMock } from '@domain/questions/mockInterview'
import { onScopeDispose, ref } from 'vue'

interface Voice { english: boolean, /** 0: man, 1: woman. */ sex: 0 | 1 }

/** iPhones only allow speech if it was first used during a tap. This speaks an empty text. */
export const enableSpeech = () => globalThis.speechSynthesis?.speak(new SpeechSynthesisUtterance(''))

/** The interviewer's greeting. */
export const greeting = (english: boolean, jobName = '') => english
  ? `Hello, and thank you for coming. I have ${questionsPerMock} questions for you. Take your time before you answer.`
  : `你好，欢迎来面试${jobName}。我会问你${questionsPerMock}个问题，想好了再回答。`

/**
 * The interviewer's speech, by the voice of the device and as `text` that appears word by word. Without a voice there
 * is only the text.
 */
export function useInterviewer() {
  const text = ref('')
  const speaking = ref(false)
  /** Ends the speech, and shows the whole text. */
  let skip = () => {}
  let timer: ReturnType<typeof setTimeout> | undefined
  const synthesis = globalThis.speechSynthesis
  // The first call only loads the voices.
  synthesis?.getVoices()

  /** Returns false if the device has no voice for the language. If there are several, the device chooses. */
  function speak(words: string, { english, sex }: Voice, started: () => void, ended: () => void) {
    const language = english ? 'en-US' : 'zh-CN'
    if (!synthesis?.getVoices().some(({ lang }) => lang.startsWith(language.slice(0, 2))))
      return false
    const utterance = new SpeechSynthesisUtterance(words)
    Object.assign(utterance, { lang: language, pitch: sex ? 1.1 : 0.8, onstart: started, onend: ended, onerror: ended })
    synthesis.speak(utterance)
    return true
  }

  /** Resolves when everything is said, and never if the page is left before that. */
  function say(words: string, voice: Voice) {
    skip()
    text.value = ''
    speaking.value = true
    const pieces = voice.english ? words.match(/\S+\s*/g) ?? [] : [...words]
    const pace = voice.english ? 300 : 180
    const maxDuration = pieces.length * pace + 3000
    return new Promise<void>((done) => {
      let isTextComplete = false
      let hasStarted = false
      let isSpeaking = false
      let isOver = false
      const end = () => {
        // A cancelled speech only reports its end when the next one has begun.
        if (isOver)
          return
        isOver = true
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
        isTextComplete = true
        if (!isSpeaking)
          return end()
        // Some voices never start, and some never report that they have finished.
        timer = setTimeout(() => hasStarted ? timer = setTimeout(end, maxDuration) : end(), 2000)
      }
      skip = end
      isSpeaking = speak(words, voice, () => hasStarted = true, () => {
        isSpeaking = false
        if (isTextComplete && speaking.value)
          end()
      })
      type()
    })
  }

  const pause = (isPaused: boolean) => synthesis?.[isPaused ? 'pause' : 'resume']?.()

  onScopeDispose(() => {
    clearTimeout(timer)
    pause(false)
    speaking.value = false
    synthesis?.cancel()
  })
  return { text, speaking, say, pause, skip: () => skip() }
}
