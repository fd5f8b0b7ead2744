import { reactive } from 'vue'

type NoticeType = 'success' | 'error' | 'warn' | 'info'

interface Question {
  title: string
  text: string
  yes: string
  /** The label of the second button. Empty for a message, which has only one button. */
  no: string
  answer: (yes?: boolean) => void
}

interface Choice {
  title: string
  entries: string[]
  /** The entry that is marked as selected. */
  current?: string
  answer: (entry: string | undefined) => void
}

/** The state that `DialogHost` renders. */
export const dialogs = reactive({
  /** The notice that is shown. A new notice replaces the previous one. */
  notice: undefined as { text: string, type: NoticeType } | undefined,
  waiting: [] as string[],
  questions: [] as Question[],
  choice: undefined as Choice | undefined,
  /** Set while a hint points to the menu of the app around this one. Called when the user closes the hint. */
  menuHint: undefined as (() => void) | undefined,
})

/**
 * Props for the overlay behind popups. Without `customStyle`, the overlay would get a margin from a parent that spaces
 * its children. Without the other props, Vant would make it a button without a label.
 */
export const overlay = { customStyle: { margin: 0 }, role: undefined, tabindex: undefined }

let noticeTimeout: ReturnType<typeof setTimeout> | undefined

/** Shows a notice with an icon at the top of the page. An empty text removes the last one. */
export function message(text: string, type: NoticeType = 'error', ms = 2000) {
  clearTimeout(noticeTimeout)
  dialogs.notice = text ? { text, type } : undefined
  noticeTimeout = setTimeout(() => dialogs.notice = undefined, ms)
}

/** Shows a neutral notice at the bottom of the page. */
export const toast = (text: string, ms?: number) => message(text, 'info', ms)

interface Options { title?: string, yes?: string, no?: string, settled?: Promise<unknown> }

/**
 * Shows a question with two buttons. Returns whether the user agreed, or undefined if they went back. Several questions
 * are shown one after the other. If the same question is open already, only its first caller gets the answer. When
 * `settled` resolves, the question closes as if the user had agreed.
 */
export function ask(text: string, { title = '提示', yes = '确定', no = '取消', settled }: Options = {}) {
  const openQuestion = dialogs.questions.find(question => question.text === text && question.title === title)
  return new Promise<boolean | undefined>((answer) => {
    if (!openQuestion) {
      const question: Question = { text, title, yes, no, answer }
      void settled?.then(() => {
        dialogs.questions = dialogs.questions.filter(other => other.answer !== question.answer)
        question.answer(true)
      })
      return dialogs.questions.push(question)
    }
    const { answer: answerFirst } = openQuestion
    openQuestion.answer = (agreed) => {
      answerFirst(agreed)
      answer(undefined)
    }
  })
}

/** Shows a message that the user must close. */
export const showAlert = (text: string, { title = '提示', yes = '知道了' } = {}) => ask(text, { title, yes, no: '' })

/** Points to the menu by which the app around this one, such as WeChat, shares a page. */
export const showMenuHint = () => new Promise<void>(close => dialogs.menuHint = close)

/** Shows a list of entries to choose from. Returns the chosen one, or undefined. */
export function choose<Entry extends string>(entries: readonly Entry[], title = '', current?: string) {
  dialogs.choice?.answer(undefined)
  return new Promise<Entry | undefined>((answer) => {
    dialogs.choice = { title, entries: [...entries], current, answer: answer as Choice['answer'] }
  })
}

/** Like `choose`, for objects with a name. Returns the chosen object. Equal names are numbered: 我的简历, 我的简历（2）. */
export async function chooseOne<Item>(
  items: readonly Item[],
  title = '',
  current?: Item | string,
  nameOf = (item: Item) => (item as { name: string }).name,
): Promise<Item | undefined> {
  const names = items.map(nameOf)
  const entries = names.map((name, index) => {
    const sameBefore = names.slice(0, index).filter(other => other === name).length
    return sameBefore ? `${name}（${sameBefore + 1}）` : name
  })
  const entry = await choose(entries, title, typeof current === 'string' ? current : entries[items.indexOf(current!)])
  return entry === undefined ? undefined : items[entries.indexOf(entry)]
}

/** Covers the page with a spinner and this text while `work` runs. It disappears when another page opens. */
export async function withSpinner<Result>(text: string, work: () => Promise<Result>): Promise<Result> {
  // When another page opens, `dialogs.waiting` becomes a new array. This call must still change the previous one.
  const { waiting } = dialogs
  waiting.push(text)
  try {
    return await work()
  }
  finally {
    waiting.splice(waiting.indexOf(text), 1)
  }
}

/** Closes all dialogs and notices between tests. */
export function resetDialogs() {
  Object.assign(dialogs, { notice: undefined, waiting: [], questions: [], choice: undefined, menuHint: undefined })
}
