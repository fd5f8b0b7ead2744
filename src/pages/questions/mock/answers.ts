import { promiseTimeout, useEventListener } from '@vueuse/core'
import { ref } from 'vue'
import { http } from '@/common/service'
import { loadSession } from '@/common/session'
import { ConnectionFault, Refused, reportError } from '@/platform/faults'
import { storage } from '@/platform/storage'

/** An answer that the server hasn't got yet. */
interface KeptAnswer {
  owner: string
  mockInterviewId: string
  /** The question, and its number from 1 to 5. */
  answerInterviewId: number
  questionNum: number
  /** Seconds of thinking, of answering, and of silence in between. */
  responseTime: number
  answerTime: number
  pauseTime: number
  /** Seconds since the interview began. */
  interviewTime: number
  text: string
  audio?: Blob
}

/** Where a browser keeps nothing, answers last as long as the app stays open. */
const memory = new Map<string, KeptAnswer>()
const keyOf = ({ mockInterviewId, questionNum }: KeptAnswer) => `${mockInterviewId}/${questionNum}`

const finished = <T>(request: IDBRequest<T>) => new Promise<T>((done, fail) => {
  request.onsuccess = () => done(request.result)
  request.onerror = () => fail(request.error)
})
let database: Promise<IDBDatabase> | undefined
/** Works on what this device keeps. */
async function onDevice<T>(work: (all: IDBObjectStore) => IDBRequest<T>, isAgain = false): Promise<T | undefined> {
  if (!globalThis.indexedDB)
    return
  try {
    database ??= (() => {
      const opening = indexedDB.open('velto', 1)
      opening.onupgradeneeded = () => opening.result.createObjectStore('mockAnswers')
      return finished(opening)
    })()
    return await finished(work((await database).transaction('mockAnswers', 'readwrite').objectStore('mockAnswers')))
  }
  catch (fault) {
    // Phones close it while another app is open.
    database = undefined
    if (!isAgain)
      return onDevice(work, true)
    console.warn('answers stay in memory', fault)
  }
}
/** Some browsers never say that they have stored something: nobody is held up by that. */
const briefly = (work: Promise<unknown>) => Promise.race([work, promiseTimeout(3000)])

const load = async () =>
  (await onDevice<KeptAnswer[]>(all => all.getAll()))?.forEach(answer => memory.set(keyOf(answer), answer))
let loaded: Promise<unknown> | undefined

/** The user's own answers that are still to be sent. */
export async function keptAnswers() {
  await (loaded ??= briefly(load()))
  return [...memory.values()].filter(({ owner }) => owner === storage.get('pagesOf'))
}

export async function keepAnswer(said: Omit<KeptAnswer, 'owner'>) {
  const answer = { ...said, owner: storage.get('pagesOf') }
  memory.set(keyOf(answer), answer)
  await briefly(onDevice(all => all.put(answer, keyOf(answer))))
}

function forget(answer: KeptAnswer) {
  memory.delete(keyOf(answer))
  void onDevice(all => all.delete(keyOf(answer)))
}

async function send({ owner: _, audio, ...answer }: KeptAnswer) {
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
/** Sends what is kept, one after the other. What the server has refused for good isn't sent again. */
export const sendAnswers = () => sending ??= (async () => {
  // Somebody else may have signed in.
  await loadSession()
  for (let [answer] = await keptAnswers(); answer; [answer] = await keptAnswers()) {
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

/** Without a connection the answers wait, and nobody is held up. */
export function useSending() {
  const waitingAnswers = ref(0)
  async function send() {
    await sendAnswers().catch(fault => fault instanceof ConnectionFault || reportError(fault))
    waitingAnswers.value = (await keptAnswers()).length
  }
  useEventListener('online', send)
  return { waitingAnswers, send }
}
