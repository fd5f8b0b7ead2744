import type { FieldVersions } from '@domain/fieldVersions'
import { computed, effectScope, onScopeDispose, ref, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { Cancelled, ConnectionError, Refused, reportError } from '@/platform/errors'
import { storage } from '@/platform/storage'
import {
  afterChoice,
  afterLoading,
  afterReset,
  afterSaving,
  afterSending,
  changesToSend,
  changesToStore,
  deepCopy,
  initialFields,
  isChanged,
  isEqual,
} from './draftFields'
import { draftStorage } from './draftStorage'
import { askWhichToKeep, withServerValues } from './editConflicts'
import { loadForEditing, noteSaved, withTimeout } from './loadForEditing'
import { pendingSaves } from './pendingSaves'
import { forgetUnanswered } from './sendOnce'

// The life of a draft:
// 1. `useDraft` starts it, with what was stored under its name on the device. Each record has at most one draft: if its
//    form is open twice, or opened again while it is being saved, both pages share the draft.
// 2. `read` loads the record. Fields that the user has edited keep their input. If another device has changed the same
//    fields, the user chooses between the two values.
// 3. Each change of the form is stored on the device at once.
// 4. `save` sends the fields that differ from the record. Without a response they stay on the device, and the next save
//    sends them again.
// 5. When the server has accepted all input, nothing is left on the device.
//
// `draftFields` contains steps 2 to 5 as functions from one state to the next. `draftStorage` stores the input on the
// device, for its author only.

export type Send<T, Result> = (form: T, changes: Partial<T> & { typedOver?: FieldVersions }) => Promise<Result>

interface Options {
  /** Store all fields on the device, not only those that were changed. */
  storesAllFields?: boolean
  /** Don't show a notice when unsaved input is restored. */
  silent?: boolean
  /**
   * The values that the record is assumed to have until it has loaded; `true` stands for all of `known`. If the user
   * has edited a field whose value turns out to be different, they are asked which one to keep.
   */
  assumedRecord?: true | object
}

const drafts = new Map<string, any>()

/** Whether the server has refused a save because another device has changed the same fields meanwhile. */
export const isOutdated = (error: unknown) => error instanceof Refused && error.code === 409

/**
 * A form whose input is never lost: it is stored on the device until the server has accepted it, and restored when a
 * page with the same `name` opens. `known` is the record as far as it is known before it has loaded.
 *
 *     const { form, read, save } = useDraft(`address-${id}`, { name: '', tel: '' })
 *     void read(() => http.get('app/address/info', { id }).then(({ address }) => address))
 *     async function saveAddress() {
 *       await save((_, changes) => http.post('app/address/save', { id, ...changes }))
 *       goBack()
 *     }
 */
export function useDraft<T extends object>(name: string, known: T, options?: Options) {
  // The previous new record is still being saved, and its page was closed. This page creates another record.
  if (drafts.get(name)?.isSubmitted())
    forgetDraft(name)
  if (!drafts.get(name)?.isInUse())
    drafts.set(name, effectScope(true).run(() => newDraft(name, known, options)))
  const draft: ReturnType<typeof newDraft<T>> = drafts.get(name)
  draft.users.value++
  onScopeDispose(() => draft.users.value--)
  return draft
}

function newDraft<T extends object>(name: string, known: T, options: Options = {}) {
  const { storesAllFields, silent, assumedRecord = {} } = options
  /** The number of mounted components that use this draft. */
  const users = ref(0)
  const device = draftStorage(name, () => users.value > 0)
  const { stored, typed, versions = withServerValues({}, assumedRecord === true ? known : assumedRecord) } = device
  const fields = ref(initialFields(known, stored, typed, versions))
  const form = computed({ get: () => fields.value.form as T, set: form => fields.value.form = form })
  /** A save may still wait for the record, for the user's choice or for an earlier save before it sends its request. */
  const [saves, requests] = [pendingSaves<T>(), pendingSaves<T>()]
  /** How the record is loaded. Undefined for a new record. */
  let source: { request: () => Promise<any>, show: (record: any) => unknown } | undefined
  // Ignores the record if the draft is neither used nor being saved any more. The next page loads it again.
  const reader = loadForEditing(
    () => source!.request(),
    record => (users.value || saves.lastState()) && source!.show(record),
  )
  /** Resolves once the user has decided about conflicts. */
  let choice = Promise.resolve()

  if (Object.keys(stored).length && !silent)
    toast('已恢复上次未保存的内容')

  /** Whether there is a newer draft of the same record, which stores its own input. */
  const isReplaced = () => source && (drafts.get(name)?.form ?? form) !== form
  const store = () =>
    isReplaced() || device.store(changesToStore(fields.value), storesAllFields ? form.value : {}, fields.value.versions)
  watch(form, store, { deep: true, flush: 'sync' })

  const hasConflicts = () => Object.keys(fields.value.conflicts).length > 0
  async function resolveConflicts() {
    let keepsInput: boolean | undefined
    // Asks again if the user went back without choosing.
    while (keepsInput === undefined)
      keepsInput = await askWhichToKeep(fields.value.conflicts, fields.value.record)
    if (keepsInput)
      forgetUnanswered()
    fields.value = afterChoice(fields.value, keepsInput)
  }

  /**
   * Puts the record into the form. Unsaved input stays; if the same field was changed elsewhere, the user is asked
   * which value to keep. `suggestions` fill empty fields, and are saved with the rest.
   */
  function load(record: T, suggestions?: Partial<T>) {
    const isAsking = hasConflicts()
    fields.value = afterLoading(fields.value, known, record, suggestions)
    if (hasConflicts() && !isAsking)
      choice = resolveConflicts()
  }

  /**
   * Requests the record and loads it. If that fails, or if the record was changed elsewhere, it is requested again
   * before the next save. `request` returns nothing if the record no longer exists. `show` replaces `load` where more
   * must be done with the response. It isn't called for outdated responses.
   */
  function read(request: () => Promise<T | undefined | void>): Promise<unknown>
  function read<Found>(request: () => Promise<Found>, show: (found: Found) => unknown): Promise<unknown>
  function read(request: () => Promise<any>, show = (record?: T): unknown => record && load(record)) {
    source = { request, show }
    return reader.read()
  }

  /**
   * Sends the form, and resolves with the server's response. If the server refuses it, the input stays a draft.
   *
   * `changes` contains only the fields that differ from the record, so that other fields keep what another device has
   * saved. It also contains `typedOver`, the versions of the fields that this device knows. By these the server notices
   * changes from elsewhere and refuses to overwrite them, and the user is then asked which to keep. This only works for
   * fields that are sent under their names in the record. Fields that `added` returns, such as a new id, are put into
   * the form.
   */
  async function save<Result>(send: Send<T, Result>, added?: (result: Result) => Partial<T> | void): Promise<Result> {
    device.throwUnlessAuthor()
    if (isReplaced())
      throw new Cancelled('the next page has continued this draft, and saves it')
    // Tells the user if earlier saves take too long. This save waits for them in any case.
    if (!isEqual(requests.lastState(), form.value))
      withTimeout(saves.allEnded()).catch(reportError)
    const loading = Promise.resolve(source && reader.whenLoaded())
    const saving = saves.add(form.value, loading.then(() => sendNow(send, added)))
    // After a failure, stores the input again: the draft may have been removed from the device meanwhile.
    saving.catch(store)
    return saving
  }

  async function sendNow(...[send, added]: Parameters<typeof save<any>>): Promise<any> {
    await choice
    // Two different states of the form must not be sent at the same time: the older one could arrive last.
    while (requests.lastState() && !isEqual(requests.lastState(), form.value))
      await requests.allEnded()
    const identifying = device.identifyNewLogin()
    if (identifying)
      return identifying.then(() => sendNow(send, added))
    device.throwUnlessAuthor()
    const changes = changesToSend(fields.value) as Partial<T>
    fields.value = afterSending(fields.value)
    store()
    const typedOver = source && fields.value.versions
    try {
      return await requests.add(form.value, send(deepCopy(form.value), { ...changes, typedOver }).then((result) => {
        const addedFields = added?.(result)
        fields.value = afterSaving(fields.value, changes, addedFields)
        noteSaved()
        return result
      }))
    }
    catch (error) {
      if (!(error instanceof ConnectionError))
        fields.value.unconfirmed = []
      if (!isOutdated(error) || !Object.keys(typedOver ?? {}).length)
        throw error
      if (!users.value)
        throw new Cancelled('the input stays a draft, as its page was closed')
      await withTimeout(reader.read())
      // The server has reported a conflict, but the record hasn't changed. Without versions, it accepts any values.
      if (!hasConflicts() && isEqual(fields.value.versions, typedOver))
        fields.value.versions = {}
      return sendNow(send, added)
    }
  }

  return {
    /** Whether the draft is shown or being saved, and belongs to the signed-in user. */
    isInUse: () => (users.value || saves.lastState()) && device.isOfCurrentUser(),
    /**
     * Whether a new record is being saved in its current state, and its page was closed. This only matters for forms
     * with `storesAllFields`, which can create several records. Other forms, such as a review, always edit the same
     * record.
     */
    isSubmitted: () =>
      storesAllFields && !users.value && !source && !device.isOfOtherAccount()
      && isEqual(saves.lastState(), form.value),
    users,
    form,
    /** Whether there is input that the server hasn't accepted yet. */
    changed: computed(() => isChanged(fields.value)),
    load,
    read,
    save,
    /** Resolves once the user has decided about conflicts. */
    conflictsResolved: () => choice,
    /** Resolves once no save is running. */
    savesEnded: saves.allEnded,
    /** Sets the initial values of a form without a record. Unsaved input stays. */
    setDefaults: (defaults: T) => void (fields.value = afterReset(fields.value, defaults)),
    /** Discards the input. Values that are being saved stay, because the server may already have them. */
    discard() {
      const form = deepCopy(saves.lastState() ?? fields.value.record)
      fields.value = { ...fields.value, form, cleared: [], unconfirmed: [] }
    },
  }
}

/** Removes a draft, for example because another page has submitted it. */
export function forgetDraft(name: string) {
  drafts.delete(name)
  storage.remove(`draft.${name}`, `draft.origin.${name}`)
}

/**
 * Removes the draft of a new record that is in the list of `existing` ones already: it was saved, but the response got
 * lost. The next new record then starts with an empty form.
 */
export function forgetIfSaved(name: string, existing: object[]) {
  const draft = storage.get(`draft.${name}`) || {}
  const typed = Object.entries(draft)
  const isSaved = (record: object) => typed.every(([field, value]) => isEqual(record[field as keyof object], value))
  if (!typed.length || !existing.some(isSaved))
    return
  // Marks the draft as saved. Otherwise it would be stored again if its save is still running and fails.
  drafts.get(name)?.load(draft)
  forgetDraft(name)
}
