import type { Send } from './draft'
import { useEventListener, useTimeoutFn, watchDebounced } from '@vueuse/core'
import { ref, watch } from 'vue'
import { choose } from '@/platform/dialogs'
import { Cancelled, ConnectionFault, Refused, reportError } from '@/platform/faults'
import { onBack, onHide, usePage } from '@/platform/pages'
import { stack } from '@/platform/stack'
import { isOutdated, useDraft } from './draft'
import { copy } from './draftFields'
import { withTimeout } from './loadForEditing'
import { isLoggedIn } from './login'
import { saveOrConfirmLoss } from './saveOnLeave'

interface Options<T> {
  /** Sends the draft; what it answers, such as the id that the draft got, comes into the form. */
  keep: Send<T, Partial<T> | void>
  /** There is nothing yet that is worth keeping. */
  isEmpty: (form: T) => boolean
  /**
   * Whoever goes back is asked whether what was written now shall stay; without this it does. Where this answers
   * nothing, keeping it is all that is offered. `remove` deletes a draft that was begun now; an older one is again what
   * it was. Without it, all that is saved stays.
   */
  discard?: () => { text: string, remove?: (id: number) => Promise<unknown> } | undefined
}

/**
 * A text that the server keeps as a draft while it is being written: two seconds after the last change, as soon as the
 * page is out of sight, and before it closes. What isn't saved yet waits on the device.
 * `id` is that of the draft, 0 until it has one.
 *
 *     const { form, state, read, load, close } = useServerDraft(`note-${id}`, { id: 0, text: '' }, {
 *       keep: (form, changes) => http.post('app/note/keep', { ...changes, ...form }).then(({ id }) => ({ id })),
 *       isEmpty: ({ text }) => !text,
 *     })
 *     void read(() => http.get('app/note/info', { id }), ({ note }) => load(note))
 *     async function publish() {
 *       await close((form, changes) => http.post('app/note/publish', { ...changes, ...form }))
 *       goBack()
 *     }
 */
export function useServerDraft<T extends { id: number }>(
  name: string,
  blank: T,
  { keep, isEmpty, discard }: Options<T>,
) {
  const page = usePage()
  // With its id: the text goes on in the same draft. Typed before that has come, it replaces no other one unasked.
  const draft = useDraft(name, blank, { whole: true, seen: { content: '' } })
  const { form, changed } = draft

  /** What stood here before anything was written now. */
  let opened = copy(form.value)
  let isUntouched = true
  /** It was handed in as it stands: there is no draft that could be kept. */
  let isHandedIn = false
  const state = ref<'still' | 'typing' | 'saved' | 'failed'>('still')
  let closed = false

  /** Whoever takes back what they wrote here finds what another device has written since, not what that replaced. */
  const noting = <Answer>(sending: Promise<Answer>) => sending.catch((fault) => {
    isUntouched ||= isOutdated(fault)
    throw fault
  })

  /**
   * Ends once the server has all that stands here by now; `anyway` even where that is nothing yet, as another page goes
   * on with the draft.
   */
  async function save(anyway = false): Promise<void> {
    const isWanted = () => !closed && ((anyway && !form.value.id) || (changed.value && !isEmpty(form.value)))
    if (!isWanted())
      return
    // The one before may say it all.
    await draft.quiet()
    if (!isWanted())
      return
    try {
      await draft.save((...sent) => {
        isUntouched = false
        return noting(keep(...sent))
      }, given => given)
      state.value = changed.value ? 'typing' : 'saved'
    }
    catch (fault) {
      state.value = 'failed'
      throw fault
    }
  }
  /** Without a connection the foot says that the text waits here: it is sent once there is one again. */
  const saveNow = () =>
    // Signing out doesn't lead to a sign-in.
    isLoggedIn() && void save().catch(fault => fault instanceof ConnectionFault || reportError(fault))
  const pause = useTimeoutFn(saveNow, 2000, { immediate: false })
  watchDebounced(state, () => state.value === 'saved' && (state.value = 'still'), { debounce: 2000 })
  // A silent line may speak again.
  watch(changed, () => !changed.value && state.value === 'failed' && (state.value = 'saved'))

  watch(form, () => {
    if (closed || !changed.value)
      return
    state.value = 'typing'
    pause.start()
  }, { deep: true, flush: 'sync' })

  onHide(saveNow)
  useEventListener(document, 'visibilitychange', () => document.hidden && saveNow())
  useEventListener(window, 'online', saveNow)

  const words = () => JSON.stringify({ ...form.value, id: 0 })
  /** Ends the draft. What the server refuses stays here. */
  async function close(finish: Send<T, unknown>) {
    pause.stop()
    closed = true
    try {
      await withTimeout(draft.quiet())
      let refused: { text: string, fault: Refused } | undefined
      await draft.save((...sent) => {
        const text = words()
        // What another device has written since is handed in once it was seen.
        if (refused && refused.text !== text)
          throw new Refused(refused.fault.message)
        return noting(finish(...sent)).catch((fault) => {
          refused = { text, fault }
          throw fault
        })
      })
    }
    catch (fault) {
      closed = false
      // Nothing is on its way any more.
      if (state.value === 'typing')
        state.value = changed.value ? 'failed' : 'still'
      throw fault
    }
  }

  /** Takes back what was written now. */
  async function restore([{ id }, changes]: Parameters<Send<T, unknown>>, remove: (id: number) => Promise<unknown>) {
    if (opened.id && !isUntouched) {
      // What was handed in on another device meanwhile stays as it is.
      await keep(opened, changes).catch((fault) => {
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
    // What is being handed in stays until it has arrived. An earlier draft is asked about also where nothing was added.
    if (closed || (isAsOpened && !(discard && form.value.id && !isHandedIn)))
      return false
    if (isEmpty(form.value)) {
      draft.forget()
      return false
    }
    const saveAndLeave = '保存草稿并退出'
    const other = discard?.()
    const chosen = discard ? await choose([saveAndLeave, ...other ? [other.text] : []]) : saveAndLeave
    if (isAsOpened)
      return !chosen
    const thrownAway = words()
    if (chosen && chosen === other?.text) {
      const { remove } = other
      if (!remove) {
        draft.forget()
        return false
      }
      await close(async (...sent) => {
        // Whoever has left a slow line to that may have opened the same again, and written on.
        if (!stack.includes(page) && words() !== thrownAway)
          throw new Cancelled('what was thrown away is written on')
        await restore(sent, remove)
      })
    }
    return !chosen || (chosen === saveAndLeave && !(await saveOrConfirmLoss(page, save, () => changed.value)))
  })

  return {
    form,
    /** What the foot of the editor says. */
    state,
    read: draft.read,
    save,
    /** Sends the text for good. */
    close,
    /** Takes the text as the server has it. What was typed and not saved stays on top. */
    load(record: T, handedIn = false) {
      isHandedIn = handedIn
      if (isUntouched)
        opened = copy(record)
      draft.load(record)
    },
  }
}
