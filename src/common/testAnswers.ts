import { useIntervalFn } from '@vueuse/core'
import { computed, onUnmounted, ref, shallowRef } from 'vue'
import { message } from '@/platform/dialogs'
import { Cancelled, ConnectionError } from '@/platform/errors'
import { onHide, onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** Answers that the server doesn't have yet: ids of options by the id of their question. */
    [test: `answers.${string}`]: Record<number, number>
  }
}

interface Question {
  id: number
  question: string
  options: { id: number, text: string }[]
  /** The id of the option that was chosen earlier, or 0. */
  chosen: number
}

/** A personality test or career quiz. Its unsent answers are stored by `name` and the id that `load` returns. */
interface Test {
  name: string
  load: () => Promise<{
    id: number | string
    questions: Question[]
    answerIndex?: number | null
    answerTime?: number | null
  }>
  answer: (answered: { testId: number | string, questionId: number, optionId: number }) => Promise<unknown>
  /** Saves the number of the visible question, and the seconds spent so far. */
  saveProgress: (place: { testId: number | string, answerIndex?: number, answerTime: number }) => Promise<unknown>
}

/** The answers to a test. They are sent in the background, and stored on the device until the server has them. */
export function useAnswers(test: Test) {
  let testId: number | string = ''
  const key = () => `answers.${test.name}.${testId}` as const
  let unsent: Record<number, number> = {}

  const questions = shallowRef<Question[]>([])
  const total = computed(() => questions.value.length)
  const chosen = ref<Record<number, number>>({})
  const answerIndex = ref(1)
  const totalSeconds = ref(0)
  const question = computed(() => questions.value[answerIndex.value - 1])
  /** The number of the first unanswered question after `number`, or 0. */
  const unansweredAfter = (number: number) =>
    questions.value.findIndex(({ id }, index) => index >= number && !chosen.value[id]) + 1
  /** Whether the user has reached the last question and is now answering those that they have skipped. */
  let isAnsweringSkipped = false
  /**
   * The question number that the server has stored. It is only sent when it changes: another device may be further on.
   */
  let savedIndex = 0
  const { pause, resume } = useIntervalFn(() => totalSeconds.value++, 1000, { immediate: false })

  async function load() {
    if (questions.value.length)
      return resume()
    const response = await test.load()
    testId = response.id
    unsent = { ...storage.get(key()) || {} }
    questions.value = response.questions
    chosen.value = { ...Object.fromEntries(response.questions.map(({ id, chosen }) => [id, chosen])), ...unsent }
    const unanswered = unansweredAfter(0) || total.value
    // If there are unsent answers, the number on the server is out of date as well.
    const isOutdated = !response.answerIndex || Object.keys(unsent).length > 0
    answerIndex.value = isOutdated ? unanswered : Math.min(response.answerIndex!, total.value)
    savedIndex = response.answerIndex || answerIndex.value
    // The user has answered the last question, but skipped others.
    isAnsweringSkipped
      = !!chosen.value[response.questions.at(-1)!.id] && !chosen.value[response.questions[unanswered - 1].id]
    totalSeconds.value = response.answerTime || 0
    resume()
    if (Object.keys(unsent).length)
      void sendInBackground()
  }

  async function saveProgress() {
    const index = answerIndex.value
    const changedIndex = index !== savedIndex && { answerIndex: index }
    await test.saveProgress({ testId, ...changedIndex, answerTime: totalSeconds.value })
    savedIndex = index
  }

  let sending: Promise<void> | undefined
  let isOffline = false
  /** Sends the answers one after the other, so that a corrected answer can't arrive before the old one. */
  async function sendAll() {
    for (let next = Object.entries(unsent)[0]; next; next = Object.entries(unsent)[0]) {
      const [questionId, optionId] = [Number(next[0]), next[1]]
      await test.answer({ testId, questionId, optionId })
      if (unsent[questionId] === optionId)
        delete unsent[questionId]
      storage.set(key(), { ...unsent })
    }
    await saveProgress()
    isOffline = false
    // The user may have answered more questions meanwhile.
    if (Object.keys(unsent).length)
      await sendAll()
  }
  const send = () => sending ??= sendAll().finally(() => sending = undefined)

  async function sendInBackground() {
    try {
      await send()
    }
    catch (error) {
      if (!(error instanceof ConnectionError))
        throw error
      if (!isOffline)
        message('网络不给力，答案已存在本机，联网后回到这里就会保存', 'warn')
      isOffline = true
      addEventListener('online', sendInBackground, { once: true })
    }
  }

  /** Shows the first unanswered question, or else the last question. Returns whether there is an unanswered one. */
  function showUnanswered() {
    const unanswered = unansweredAfter(0)
    isAnsweringSkipped = unanswered > 0
    answerIndex.value = unanswered || total.value
    if (isAnsweringSkipped)
      message(`第${unanswered}题还没有作答`, 'info')
    return isAnsweringSkipped
  }

  /** Shows the next question. Returns true if there is none. */
  function showNext() {
    const next = isAnsweringSkipped
      ? unansweredAfter(answerIndex.value)
      : answerIndex.value < total.value && answerIndex.value + 1
    if (next)
      answerIndex.value = next
    return !next
  }

  /** Answers the visible question, and shows the next one. Returns true if there is none. */
  function answer(optionId: number) {
    const { id } = question.value
    chosen.value = { ...chosen.value, [id]: optionId }
    unsent[id] = optionId
    storage.set(key(), { ...unsent })
    const isLast = showNext()
    void sendInBackground()
    return isLast
  }

  /** Sends all answers, and returns true if the test can be submitted. Otherwise shows an unanswered question. */
  async function complete() {
    if (showUnanswered())
      return false
    const last = answerIndex.value
    await send()
    // The user has gone back to another question. Once submitted, answers can't be corrected.
    if (last !== answerIndex.value)
      throw new Cancelled('the user has gone back to another question')
    return true
  }

  onShow(load)
  onHide(pause)
  onUnmounted(() => {
    removeEventListener('online', sendInBackground)
    if (questions.value.length)
      void saveProgress().catch(() => {})
  })

  return { load, question, chosen, answerIndex, total, totalSeconds, answer, showNext, showUnanswered, complete }
}
