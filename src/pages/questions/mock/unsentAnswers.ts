import type { MockAnswer } from '@domain/records'
import { promiseTimeout, useEventListener } from '@vueuse/core'
import { ref } from 'vue'
import { http } from '@/common/service'
import { loadSession } from '@/common/session'
import { ConnectionError, Refused, reportError } from '@/platform/errors'
import { storage } from '@/platform/storage'

/** An answer that must still be sent to the server. */
interface UnsentAnswer extends Pick<MockAnswer, 'responseTime' | 'answerTime' | 'pauseTime' | 'text'> {
  owner: string
  mockInterviewId: string
  /** The question, and its number from 1 to 5. */
  answerInterviewId: number
  questionNum: number
  /** Seconds since the interview began. */
  interviewTime: number
  audio?: Blob
}

/** If the browser can't store answers, they are kept until the app is closed. */
const answersInMemory = new Map<string, UnsentAnswer>()
const keyOf = ({ mockInterviewId, questionNum }: UnsentAnswer) => `${mockInterviewId}/${questionNum}`

const resultOf = <T>(request: IDBRequest<T>) => new Promise<T>((done, fail) => {
  request.onsuccess = () => done(request.result)
  request.onerror = () => fail(request.error)
})
let database: Promise<IDBDatabase> | undefined
/** Runs a request on the answers that are stored on this device. */
async function withStore<T>(use: (answers: IDBObjectStore) => IDBRequest<T>, isRetry = false): Promise<T | undefined> {
  if (!globalThis.indexedDB)
    return
  try {
    database ??= (() => {
      const opening = indexedDB.open('velto', 1)
      opening.onupgradeneeded = () => opening.result.createObjectStore('mockAnswers')
      return resultOf(opening)
    })()
    return await resultOf(use((await database).transaction('mockAnswers', 'readwrite').objectStore('mockAnswers')))
  }
  catch (fault) {
    // Phones may close the database while another app is open.
    database = undefined
    if (!isRetry)
      return withStore(use, true)
    console.warn('answers stay in memory', fault)
  }
}
/** Waits for three seconds at most, because some browsers never report that they have stored something. */
const withTimeout = (work: Promise<unknown>) => Promise.race([work, promiseTimeout(3000)])

const load = async () =>
  (await withStore<UnsentAnswer[]>(answers => answers.getAll()))
    ?.forEach(answer => answersInMemory.set(keyOf(answer), answer))
let loaded: Promise<unknown> | undefined

/** The user's answers that must still be sent. */
export async function unsentAnswers() {
  await (loaded ??= withTimeout(load()))
  return [...answersInMemory.values()].filter(({ owner }) => owner === storage.get('pagesOf'))
}

export async function storeAnswer(given: Omit<UnsentAnswer, 'owner'>) {
  const answer = { ...given, owner: storage.get('pagesOf') }
  answersInMemory.set(keyOf(answer), answer)
  await withTimeout(withStore(answers => answers.put(answer, keyOf(answer))))
}

function forget(answer: UnsentAnswer) {
  answersInMemory.delete(keyOf(answer))
  void withStore(answers => answers.delete(keyOf(answer)))
}

async function send({ owner: _, audio, ...answer }: UnsentAnswer) {
  const fields = { ...answer, ifAnswer: 1 }
  const path = 'app/project/interviewmockinfo/uploadvideoToAliOSS'
  if (audio) {
    await http.upload(path, new File([audio], 'answer'), {
      name: 'audioFile',
      fields: Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, String(value)])),
    })
  }
  else {
    await http.post(path, fields)
  }
}

let sending: Promise<void> | undefined
/** Sends the answers one after the other. Those that the server has rejected aren't sent again. */
export const sendAnswers = () => sending ??= (async () => {
  // Another user may have signed in. Only the answers of the current user are sent.
  await loadSession()
  for (let [answer] = await unsentAnswers(); answer; [answer] = await unsentAnswers()) {
    try {
      await send(answer)
    }
    catch (fault) {
      if (fault instanceof Refused && fault.code !== 429)
        forget(answer)
      throw fault
    }
    forget(answer)
  }
})().finally(() => sending = undefined)

/** Sends answers in the background. Without a connection, the answers are sent when the phone is online again. */
export function useSending() {
  const waitingAnswers = ref(0)
  async function send() {
    await sendAnswers().catch(fault => fault instanceof ConnectionError || reportError(fault))
    waitingAnswers.value = (await unsentAnswers()).length
  }
  useEventListener('online', send)
  return { waitingAnswers, send }
}
