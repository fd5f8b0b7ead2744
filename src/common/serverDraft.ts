import type { Send } from './draft'
import { useEventListener, useTimeoutFn, watchDebounced } from '@vueuse/core'
import { ref, watch } from 'vue'
import { choose } from '@/platform/dialogs'
import { Cancelled, ConnectionError, Refused, reportError } from '@/platform/errors'
import { onBack, onHide, usePage } from '@/platform/pages'
import { stack } from '@/platform/stack'
import { isOutdated, useDraft } from './draft'
import { deepCopy } from './draftFields'
import { withTimeout } from './loadForEditing'
import { isLoggedIn } from './login'
import { saveOrConfirmLoss } from './saveOnLeave'

interface Options<T> {
  /** Saves the draft on the server. Fields that it returns, such as the new id, are put into the form. */
  saveDraft: Send<T, Partial<T> | void>
  /** Whether there is nothing worth saving yet. */
  isEmpty: (form: T) => boolean
  /**
   * Asks the user, when they go back, whether to keep or to discard the changes. Without `discard` the changes are
   * kept. If it returns undefined, discarding isn't offered. `text` is the button's label. `remove` deletes a new draft
   * from the server; an older draft is restored. Without `remove` only unsaved input is discarded.
   */
  discard?: () => { text: string, remove?: (id: number) => Promise<unknown> } | undefined
}

/**
 * A text that is automatically saved as a draft on the server: two seconds after the last change, when the page is
 * hidden, and before it closes. Unsaved input is stored on the device. `id` is that of the draft, 0 until it has one.
 *
 *     const { form, state, read, load, close } = useServerDraft(`note-${id}`, { id: 0, text: '' }, {
 *       saveDraft: (form, changes) => http.post('app/note/keep', { ...changes, ...form }).then(({ id }) => ({ id })),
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
  { saveDraft, isEmpty, discard }: Options<T>,
) {
  const page = usePage()
  // With `storesAllFields` the id is stored, too, so that a restored text continues the same draft. `assumedRecord`: if
  // the user types before an existing draft has loaded, they are asked which text to keep.
  const draft = useDraft(name, blank, { storesAllFields: true, assumedRecord: { content: '' } })
  const { form, changed } = draft

  /** The draft before the user changed it on this visit. */
  let original = deepCopy(form.value)
  /** Whether the draft on the server is still the `original` one. */
  let isOriginalOnServer = true
  /** Whether the text was already submitted, and is being edited without a draft. */
  let isSubmitted = false
  const state = ref<'idle' | 'typing' | 'saved' | 'failed'>('idle')
  let isClosed = false

  /** After a conflict, what the other device has saved counts as the original, so that discarding doesn't undo it. */
  const handleConflict = <Result>(sending: Promise<Result>) => sending.catch((error) => {
    isOriginalOnServer ||= isOutdated(error)
    throw error
  })

  /** Saves the draft if it has changed. `evenEmpty` creates one in any case, for another page that needs its id. */
  async function save(evenEmpty = false): Promise<void> {
    const isNeeded = () => !isClosed && ((evenEmpty && !form.value.id) || (changed.value && !isEmpty(form.value)))
    if (!isNeeded())
      return
    // A save that is already running may include all changes.
    await draft.savesEnded()
    if (!isNeeded())
      return
    try {
      await draft.save((...sent) => {
        isOriginalOnServer = false
        return handleConflict(saveDraft(...sent))
      }, added => added)
      state.value = changed.value ? 'typing' : 'saved'
    }
    catch (error) {
      state.value = 'failed'
      throw error
    }
  }
  /** Without a connection no error is reported: the footer shows the state, and the draft is saved once online. */
  const saveNow = () =>
    // Without a login the request would open the sign-in page.
    isLoggedIn() && void save().catch(error => error instanceof ConnectionError || reportError(error))
  const autosave = useTimeoutFn(saveNow, 2000, { immediate: false })
  watchDebounced(state, () => state.value === 'saved' && (state.value = 'idle'), { debounce: 2000 })
  // A save that has timed out can still get its response. The draft then counts as saved.
  watch(changed, () => !changed.value && state.value === 'failed' && (state.value = 'saved'))

  watch(form, () => {
    if (isClosed || !changed.value)
      return
    state.value = 'typing'
    autosave.start()
  }, { deep: true, flush: 'sync' })

  onHide(saveNow)
  useEventListener(document, 'visibilitychange', () => document.hidden && saveNow())
  useEventListener(window, 'online', saveNow)

  const contentOfForm = () => JSON.stringify({ ...form.value, id: 0 })
  /**
   * Submits the draft with `finish` and stops saving it automatically. If the request fails, automatic saving
   * continues.
   */
  async function close(finish: Send<T, unknown>) {
    autosave.stop()
    isClosed = true
    try {
      await withTimeout(draft.savesEnded())
      let refused: { content: string, error: Refused } | undefined
      await draft.save((...sent) => {
        const content = contentOfForm()
        // After a conflict `draft.save` sends again with the other device's changes, which the user must see first.
        if (refused && refused.content !== content)
          throw new Refused(refused.error.message)
        return handleConflict(finish(...sent)).catch((error) => {
          refused = { content, error }
          throw error
        })
      })
    }
    catch (error) {
      isClosed = false
      // The automatic save was stopped, so it doesn't update the state any more.
      if (state.value === 'typing')
        state.value = changed.value ? 'failed' : 'idle'
      throw error
    }
  }

  /** Discards the changes of this visit: restores the original on the server, or deletes a new draft. */
  async function restore([{ id }, changes]: Parameters<Send<T, unknown>>, remove: (id: number) => Promise<unknown>) {
    if (original.id && !isOriginalOnServer) {
      // The server refuses if the draft was submitted on another device meanwhile. It then stays as it is.
      await saveDraft(original, changes).catch((error) => {
        if (!(error instanceof Refused))
          throw error
      })
    }
    else if (!original.id && id) {
      await remove(id)
    }
  }

  onBack(async () => {
    const isAsOpened = !changed.value && JSON.stringify(form.value) === JSON.stringify(original)
    // Leaves without asking if the text is being submitted or unchanged. An existing draft can always be discarded.
    if (isClosed || (isAsOpened && !(discard && form.value.id && !isSubmitted)))
      return false
    if (isEmpty(form.value)) {
      draft.discard()
      return false
    }
    const saveAndLeave = '保存草稿并退出'
    const discarding = discard?.()
    const chosen = discard ? await choose([saveAndLeave, ...discarding ? [discarding.text] : []]) : saveAndLeave
    if (isAsOpened)
      return !chosen
    const discardedContent = contentOfForm()
    if (chosen && chosen === discarding?.text) {
      const { remove } = discarding
      if (!remove) {
        draft.discard()
        return false
      }
      await close(async (...sent) => {
        // On a slow connection the user may have opened the draft again, and continued to write.
        if (!stack.includes(page) && contentOfForm() !== discardedContent)
          throw new Cancelled('the discarded draft is being edited again')
        await restore(sent, remove)
      })
    }
    return !chosen || (chosen === saveAndLeave && !(await saveOrConfirmLoss(page, save, () => changed.value)))
  })

  return {
    form,
    /** Whether the draft is saved, for the footer of the editor. */
    state,
    read: draft.read,
    save,
    close,
    /** Puts the text from the server into the form. Unsaved input stays. */
    load(record: T, submitted = false) {
      isSubmitted = submitted
      if (isOriginalOnServer)
        original = deepCopy(record)
      draft.load(record)
    },
  }
}
