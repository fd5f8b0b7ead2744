import { useEventListener, useTimeoutFn, watchDebounced } from '@vueuse/core'
import { ref, watch } from 'vue'
import { choose } from '@/platform/dialogs'
import { Cancelled, ConnectionFault, Refused, report } from '@/platform/faults'
import { onBack, onHide, onUnload, usePage } from '@/platform/pages'
import { stack } from '@/platform/stack'
import { copy, isOutdated, savedOrLeft, useDraft } from './draft'
import { isLoggedIn } from './login'
import { inTime } from './reading'

interface Options<T> {
  /** Sends the draft; what it answers, such as the id that the draft got, comes into the form. */
  keep: (form: T) => Promise<Partial<T> | void>
  /** There is nothing yet that is worth keeping. */
  isEmpty: (form: T) => boolean
  /**
   * Whoever goes back is asked whether what was written now shall stay. Where this answers nothing, it does. `remove`
   * deletes a draft that was begun now; an older one is again what it was.
   */
  discard?: () => { text: string, remove: (id: number) => Promise<unknown> } | undefined
  /** Ends once the record has come, as `reading` tells: what is saved before would replace what stands there unseen. */
  loaded: () => Promise<unknown>
  /** Loads the record once more: the server has refused (409) to replace what was written on another device since. */
  renew?: () => Promise<unknown>
}

/**
 * A text that the server keeps as a draft while it is being written: two seconds after the last change, as soon as the
 * page is out of sight, and before it closes. One save goes out at a time, and what isn't saved yet waits on the
 * device.
 * `id` is that of the draft, 0 until it has one.
 *
 *     const { read, come } = reading(() => http.get('app/note/info', { id }), show)
 *     const { form, state, load, close } = useServerDraft(`note-${id}`, { id: 0, text: '' }, {
 *       keep: form => http.post('app/note/keep', form).then(({ note }) => ({ id: note.id })),
 *       isEmpty: ({ text }) => !text,
 *       loaded: come,
 *     })
 *     function show({ note }: Given<'app/note/info'>) {
 *       load(note)
 *     }
 *     void read()
 *     async function publish() {
 *       await close(form => http.post('app/note/publish', form))
 *       goBack()
 *     }
 */
export function useServerDraft<T extends { id: number }>(
  name: string,
  blank: T,
  { keep, isEmpty, discard, loaded, renew }: Options<T>,
) {
  const page = usePage()
  // With its id: the text goes on in the same draft.
  const draft = useDraft(name, blank, { whole: true })
  const { form, changed } = draft

  /** What stood here before anything was written now. */
  let opened = copy(form.value)
  let isUntouched = true
  const state = ref<'still' | 'typing' | 'saved' | 'failed'>('still')
  let closed = false
  let saving: Promise<void> | undefined

  /**
   * Where both say something else, the writer is asked. Whoever then takes back what they wrote here finds what the
   * other device has written, not what it replaced.
   */
  async function takeLatest() {
    isUntouched = true
    await renew!()
    await draft.settled()
  }

  async function send(): Promise<void> {
    await loaded()
    await draft.settled()
    isUntouched = false
    const sent = copy(form.value)
    try {
      const given = await draft.save(keep)
      draft.load({ ...sent, ...given })
    }
    catch (fault) {
      if (!renew || !isOutdated(fault))
        throw fault
      if (!stack.includes(page))
        throw new Cancelled('what was written on this page waits for the next one')
      await takeLatest()
      if (changed.value)
        await send()
    }
  }

  /**
   * Ends once the server has all that stands here by now; `anyway` even where that is nothing yet, as another page goes
   * on with the draft.
   */
  async function save(anyway = false): Promise<void> {
    if (saving) {
      await saving.catch(() => {})
      return save(anyway)
    }
    if (anyway) {
      await loaded()
      isUntouched = false
    }
    const isWanted = (anyway && !form.value.id) || (changed.value && !isEmpty(form.value))
    if (closed || !isWanted)
      return
    saving = send().finally(() => (saving = undefined))
    try {
      await saving
      state.value = changed.value ? 'typing' : 'saved'
    }
    catch (fault) {
      state.value = 'failed'
      throw fault
    }
  }
  /** Without a connection the foot says that the text waits here: it is sent once there is one again. */
  const saveNow = () => void save().catch(fault => fault instanceof ConnectionFault || report(fault))
  const pause = useTimeoutFn(saveNow, 2000, { immediate: false })
  watchDebounced(state, () => state.value === 'saved' && (state.value = 'still'), { debounce: 2000 })

  watch(form, () => {
    if (closed || !changed.value)
      return
    state.value = 'typing'
    pause.start()
  }, { deep: true, flush: 'sync' })

  onHide(saveNow)
  // Signing out doesn't lead to a sign-in.
  onUnload(() => isLoggedIn() && saveNow())
  useEventListener(document, 'visibilitychange', () => document.hidden && saveNow())
  useEventListener(window, 'online', saveNow)

  const words = () => JSON.stringify({ ...form.value, id: 0 })
  /** Ends the draft. What the server refuses stays here. */
  async function close(finish: (form: T) => Promise<unknown>): Promise<void> {
    if (saving) {
      await inTime(saving.catch(() => {}))
      return close(finish)
    }
    pause.stop()
    closed = true
    const sent = words()
    try {
      await draft.save(finish)
    }
    catch (fault) {
      closed = false
      if (renew && isOutdated(fault)) {
        await takeLatest()
        // Only an answer was lost: nobody has written anything else.
        if (words() === sent)
          return close(finish)
      }
      // Nothing is on its way any more.
      if (state.value === 'typing')
        state.value = changed.value ? 'failed' : 'still'
      throw fault
    }
  }

  /** Takes back what was written now. */
  async function restore({ id }: T, remove: (id: number) => Promise<unknown>) {
    if (opened.id && !isUntouched) {
      await loaded()
      // What was handed in on another device meanwhile stays as it is.
      await keep(opened).catch((fault) => {
        if (!(fault instanceof Refused))
          throw fault
      })
    }
    else if (!opened.id && id) {
      await remove(id)
    }
  }

  onBack(async () => {
    const isAsOpened = !changed.value && JSON.stringify(form.value) === JSON.stringify(opened)
    if (closed || isEmpty(form.value) || isAsOpened) {
      draft.forget()
      return false
    }
    const saveAndLeave = '保存草稿并退出'
    const other = discard?.()
    const chosen = other ? await choose([saveAndLeave, other.text]) : saveAndLeave
    if (chosen && chosen === other?.text)
      await close(form => restore(form, other.remove))
    return !chosen || (chosen === saveAndLeave && !(await savedOrLeft(page, save, () => changed.value)))
  })

  return {
    form,
    /** What the foot of the editor says. */
    state,
    save,
    /** Sends the text for good. */
    async close(finish: (form: T) => Promise<unknown>) {
      await loaded()
      await draft.settled()
      await close(finish)
    },
    /** Takes the text as the server has it. What was typed and not saved stays on top. */
    load(record: T) {
      if (isUntouched)
        opened = copy(record)
      draft.load(record)
    },
  }
}
