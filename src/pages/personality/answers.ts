import type { PersonalityTest, TestKind, TestQuestion } from '@domain/records'
import { tests } from '@domain/personality/tests'
import { useIntervalFn } from '@vueuse/core'
import { computed, onUnmounted, ref, shallowRef } from 'vue'
import { http } from '@/common/service'
import { message } from '@/platform/dialogs'
import { ConnectionFault } from '@/platform/faults'
import { onHide, onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** Answers that the server doesn't have yet: the option by its question. */
    [test: `personality.${string}`]: Record<number, number>
  }
}

/**
 * The answers to a test. Each shows at once, and follows to the server behind the user's back; without a connection it
 * waits on the device. Place and time are kept with them.
 */
export function useAnswers(testId: string, kind: TestKind) {
  const total = tests[kind].questions
  const key = `personality.${testId}` as const
  const unsent: Record<number, number> = { ...storage.get(key) || {} }

  const personalityTest = shallowRef<PersonalityTest>()
  const questions = shallowRef<TestQuestion[]>([])
  const chosen = ref<Record<number, number>>({})
  const answerIndex = ref(1)
  const totalSeconds = ref(0)
  const question = computed(() => questions.value[answerIndex.value - 1])
  const { pause, resume } = useIntervalFn(() => totalSeconds.value++, 1000, { immediate: false })

  async function load() {
    if (questions.value.length)
      return resume()
    const path = kind === 1 ? 'app/personality/getPersonalityMbtiQuestionInfo' : 'app/personality/getPersonalitySDSQuestionInfo'
    const reply = await http.get(path, { testId })
    personalityTest.value = reply.personalityTest
    questions.value = reply.mbtiQuestionList
    const known = reply.mbtiQuestionList.map(({ id, mbtiOptionList }) => [id, mbtiOptionList.find(({ chooseId }) => chooseId)?.id ?? 0])
    chosen.value = { ...Object.fromEntries(known), ...unsent }
    answerIndex.value = Math.min(reply.personalityTest.answerIndex ?? 1, total)
    totalSeconds.value = reply.personalityTest.answerTime ?? 0
    resume()
  }

  const place = () => http.post('app/personality/updateAnswerIndex', { id: testId, answerIndex: answerIndex.value, answerTime: totalSeconds.value })

  let sending: Promise<void> | undefined
  let isWaiting = false
  /** One after the other, so that the last word on a question is the last to arrive. */
  async function sendAll() {
    for (let next = Object.entries(unsent)[0]; next; next = Object.entries(unsent)[0]) {
      const [questionId, userAnswerId] = next
      await http.post('app/personality/chooseThisAnswer', { linkId: testId, questionId: Number(questionId), userAnswerId })
      if (unsent[Number(questionId)] === userAnswerId)
        delete unsent[Number(questionId)]
      storage.set(key, { ...unsent })
    }
    await place()
    isWaiting = false
  }
  const send = () => sending ??= sendAll().finally(() => sending = undefined)

  async function sendQuietly() {
    try {
      await send()
    }
    catch (fault) {
      if (!(fault instanceof ConnectionFault))
        throw fault
      if (!isWaiting)
        message('网络不给力，答案已存在本机，联网后自动保存', 'warn')
      isWaiting = true
      addEventListener('online', sendQuietly, { once: true })
    }
  }

  /** Answers the question that is shown, and goes on to the next one. True when it was the last. */
  function answer(optionId: number) {
    const { id } = question.value
    chosen.value = { ...chosen.value, [id]: optionId }
    unsent[id] = optionId
    storage.set(key, { ...unsent })
    const isLast = answerIndex.value === total
    if (!isLast)
      answerIndex.value++
    void sendQuietly()
    return isLast
  }

  /** Everything is with the server, and nothing is left open; otherwise the open question is shown. */
  async function complete() {
    const open = questions.value.findIndex(({ id }) => !chosen.value[id])
    if (open >= 0) {
      answerIndex.value = open + 1
      return false
    }
    await send()
    return true
  }

  onShow(load)
  onHide(pause)
  onUnmounted(() => {
    removeEventListener('online', sendQuietly)
    if (questions.value.length)
      void place().catch(() => {})
  })

  return { personalityTest, question, chosen, answerIndex, total, totalSeconds, answer, complete }
}
