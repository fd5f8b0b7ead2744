import { useIntervalFn } from '@vueuse/core'
import { computed, onUnmounted, ref, shallowRef } from 'vue'
import { message } from '@/platform/dialogs'
import { Cancelled, ConnectionFault } from '@/platform/faults'
import { onHide, onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** Answers that the server doesn't have yet: the option by its question. */
    [test: `answers.${string}`]: Record<number, number>
  }
}

interface AskedQuestion {
  id: number
  question: string
  options: { id: number, text: string }[]
  /** The option that was chosen before, 0 for none. */
  chosen: number
}

/** What a test says of itself. Its answers wait on the device under its `name` and the id that `load` answers. */
interface AnsweredTest {
  name: string
  load: () => Promise<{
    id: number | string
    questions: AskedQuestion[]
    answerIndex?: number | null
    answerTime?: number | null
  }>
  answer: (answered: { testId: number | string, questionId: number, optionId: number }) => Promise<unknown>
  /** Keeps the number of the question that is shown, and the seconds spent so far. */
  keepPlace: (place: { testId: number | string, answerIndex?: number, answerTime: number }) => Promise<unknown>
}

/**
 * The answers to a test. Each shows at once, and follows to the server behind the user's back; without a connection it
 * waits on the device. Place and time are kept with them.
 */
export function useAnswers(test: AnsweredTest) {
  let testId: number | string = ''
  const key = () => `answers.${test.name}.${testId}` as const
  let unsent: Record<number, number> = {}

  const questions = shallowRef<AskedQuestion[]>([])
  const total = computed(() => questions.value.length)
  const chosen = ref<Record<number, number>>({})
  const answerIndex = ref(1)
  const totalSeconds = ref(0)
  const question = computed(() => questions.value[answerIndex.value - 1])
  const openOneAfter = (place: number) =>
    questions.value.findIndex(({ id }, index) => index >= place && !chosen.value[id]) + 1
  /** At the end, what was passed over is asked for, one after the other. */
  let isLedBack = false
  /** The place that the server knows. Whoever hasn't moved from there leaves it: another device may be further on. */
  let known = 0
  const { pause, resume } = useIntervalFn(() => totalSeconds.value++, 1000, { immediate: false })

  async function load() {
    if (questions.value.length)
      return resume()
    const reply = await test.load()
    testId = reply.id
    unsent = { ...storage.get(key()) || {} }
    questions.value = reply.questions
    chosen.value = { ...Object.fromEntries(reply.questions.map(({ id, chosen }) => [id, chosen])), ...unsent }
    // Where answers were still on their way, so was their place.
    const open = openOneAfter(0) || total.value
    const isBehind = !reply.answerIndex || Object.keys(unsent).length > 0
    answerIndex.value = isBehind ? open : Math.min(reply.answerIndex!, total.value)
    known = reply.answerIndex || answerIndex.value
    // Whoever has answered the last one, and not all, was led back before they left.
    isLedBack = !!chosen.value[reply.questions.at(-1)!.id] && !chosen.value[reply.questions[open - 1].id]
    totalSeconds.value = reply.answerTime || 0
    resume()
    if (Object.keys(unsent).length)
      void sendQuietly()
  }

  async function place() {
    const here = answerIndex.value
    await test.keepPlace({ testId, ...here !== known && { answerIndex: here }, answerTime: totalSeconds.value })
    known = here
  }

  let sending: Promise<void> | undefined
  let isWaiting = false
  /** One after the other, so that the last word on a question is the last to arrive. */
  async function sendAll() {
    for (let next = Object.entries(unsent)[0]; next; next = Object.entries(unsent)[0]) {
      const [questionId, optionId] = [Number(next[0]), next[1]]
      await test.answer({ testId, questionId, optionId })
      if (unsent[questionId] === optionId)
        delete unsent[questionId]
      storage.set(key(), { ...unsent })
    }
    await place()
    isWaiting = false
    // On a slow line the next answer has come meanwhile.
    if (Object.keys(unsent).length)
      await sendAll()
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
        message('网络不给力，答案已存在本机，联网后回到这里就会保存', 'warn')
      isWaiting = true
      addEventListener('online', sendQuietly, { once: true })
    }
  }

  function toOpenOne() {
    const open = openOneAfter(0)
    isLedBack = open > 0
    // Whoever comes back to a test that is all answered finds its end, and not the one they were led back to.
    answerIndex.value = open || total.value
    if (isLedBack)
      message(`第${open}题还没有作答`, 'info')
    return isLedBack
  }

  /** Goes on from the question that is shown, answered or not. True when it was the last. */
  function pass() {
    const next = isLedBack ? openOneAfter(answerIndex.value) : answerIndex.value < total.value && answerIndex.value + 1
    if (next)
      answerIndex.value = next
    return !next
  }

  /** Answers it, and goes on. */
  function answer(optionId: number) {
    const { id } = question.value
    chosen.value = { ...chosen.value, [id]: optionId }
    unsent[id] = optionId
    storage.set(key(), { ...unsent })
    const isOver = pass()
    void sendQuietly()
    return isOver
  }

  /** Everything is with the server, and nothing is left open; otherwise the open question is shown. */
  async function complete() {
    if (toOpenOne())
      return false
    const last = answerIndex.value
    await send()
    // What is handed in can't be corrected any more.
    if (last !== answerIndex.value)
      throw new Cancelled('the answers are gone over')
    return true
  }

  onShow(load)
  onHide(pause)
  onUnmounted(() => {
    removeEventListener('online', sendQuietly)
    if (questions.value.length)
      void place().catch(() => {})
  })

  return { load, question, chosen, answerIndex, total, totalSeconds, answer, pass, toOpenOne, complete }
}
