import { reactive } from 'vue'

type NoticeType = 'success' | 'error' | 'warn' | 'info'

interface Question {
  title: string
  text: string
  yes: string
  /** Without it there is nothing to decide. */
  no: string
  answer: (yes?: boolean) => void
}

interface Choice {
  title: string
  entries: string[]
  /** The one that holds by now. */
  current?: string
  answer: (entry: string | undefined) => void
}

/** What `DialogHost` shows. */
export const dialogs = reactive({
  /** One at a time: a new one takes the place of the last. */
  notice: undefined as { text: string, type: NoticeType } | undefined,
  waiting: [] as string[],
  questions: [] as Question[],
  choice: undefined as Choice | undefined,
  /** An arrow points at the menu of the app around this one, until that is tapped away. */
  menuHint: undefined as (() => void) | undefined,
})

/**
 * What darkens the page behind a popup. Lists put room between their entries: it wants none. Nor is it a button without
 * a name.
 */
export const overlay = { customStyle: { margin: 0 }, role: undefined, tabindex: undefined }

let gone: ReturnType<typeof setTimeout> | undefined

/** Says how something went, at the top of the page. */
export function message(text: string, type: NoticeType = 'error', ms = 2000) {
  clearTimeout(gone)
  dialogs.notice = text ? { text, type } : undefined
  gone = setTimeout(() => dialogs.notice = undefined, ms)
}

/** The same for what is neither good nor bad, above the foot. */
export const toast = (text: string, ms?: number) => message(text, 'info', ms)

interface Options { title?: string, yes?: string, no?: string, settled?: Promise<unknown> }

/**
 * Asks, and answers whether the user agreed; nothing if they went back instead. Several questions wait for one
 * another. Whoever taps twice is asked once, and agrees once. With `settled` there is nothing left to ask: that agrees.
 */
export function ask(text: string, { title = '提示', yes = '确定', no = '取消', settled }: Options = {}) {
  const same = dialogs.questions.find(question => question.text === text && question.title === title)
  return new Promise<boolean | undefined>((answer) => {
    if (!same) {
      const question: Question = { text, title, yes, no, answer }
      void settled?.then(() => {
        dialogs.questions = dialogs.questions.filter(one => one.answer !== question.answer)
        question.answer(true)
      })
      return dialogs.questions.push(question)
    }
    const { answer: answerFirst } = same
    same.answer = (agreed) => {
      answerFirst(agreed)
      answer(undefined)
    }
  })
}

/** Tells something that the user must have read. */
export const tell = (text: string, { title = '提示', yes = '知道了' } = {}) => ask(text, { title, yes, no: '' })

/** Shows whoever wants to share where the app around this one does so. */
export const showMenuHint = () => new Promise<void>(close => dialogs.menuHint = close)

/** A sheet of entries; answers the chosen one, or nothing. */
export function choose<Entry extends string>(entries: readonly Entry[], title = '', current?: string) {
  dialogs.choice?.answer(undefined)
  return new Promise<Entry | undefined>((answer) => {
    dialogs.choice = { title, entries: [...entries], current, answer: answer as Choice['answer'] }
  })
}

/** The same for things that bear names: answers the chosen one itself. Those of one name are told apart. */
export async function chooseOne<Thing>(
  things: readonly Thing[],
  title = '',
  current?: Thing | string,
  nameOf = (thing: Thing) => (thing as { name: string }).name,
): Promise<Thing | undefined> {
  const names = things.map(nameOf)
  const entries = names.map((name, index) => {
    const before = names.slice(0, index).filter(one => one === name).length
    return before ? `${name}（${before + 1}）` : name
  })
  const entry = await choose(entries, title, typeof current === 'string' ? current : entries[things.indexOf(current!)])
  return entry === undefined ? undefined : things[entries.indexOf(entry)]
}

/** Covers the page while `work` runs, and never longer. Whoever goes back is free. */
export async function waitFor<Result>(text: string, work: () => Promise<Result>): Promise<Result> {
  // Those of this page: the next one has its own.
  const { waiting } = dialogs
  waiting.push(text)
  try {
    return await work()
  }
  finally {
    waiting.splice(waiting.indexOf(text), 1)
  }
}

/** As after a start of the app: nothing is asked and nothing said. */
export function resetDialogs() {
  Object.assign(dialogs, { notice: undefined, waiting: [], questions: [], choice: undefined, menuHint: undefined })
}
