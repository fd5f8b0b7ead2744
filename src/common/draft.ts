import type { Versions } from '@domain/versions'
import { computed, effectScope, onScopeDispose, ref, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { Cancelled, ConnectionFault, Refused, reportError } from '@/platform/faults'
import { storage } from '@/platform/storage'
import { accepted, begun, chosen, copy, isChanged, loaded, renewed, same, sent, toKeep, toSend } from './draftFields'
import { draftKeeper } from './draftKeeper'
import { askWhichToKeep, withServerValues } from './editConflicts'
import { loadForEditing, noteSaved, withTimeout } from './loadForEditing'
import { pendingSaves } from './pendingSaves'
import { forgetUnanswered } from './sendOnce'

// What is typed has one home, the form of its record. The app holds it and not the page: whoever opens it again while
// it is open, or something of it is on its way, goes on in the same one. It alone keeps what was typed on the device,
// and it alone sends, one state after the other, until the server has the newest. What it knows of its record stands in
// `draftFields`, and whose it is in `draftKeeper`.

export type Send<T, Answer> = (form: T, changes: Partial<T> & { typedOver?: Versions }) => Promise<Answer>

interface Options {
  /** Keeps all of the form on the device, not only what was changed. */
  whole?: boolean
  /** What is told already only waits for its page: nobody hears that it is back. */
  told?: boolean
  /** What whoever types has seen: all of `known`, or only these fields. What else stands there, they may keep. */
  seen?: true | object
}

const forms = new Map<string, any>()

/** The server has refused to replace what was written on another device since. */
export const isOutdated = (fault: unknown) => fault instanceof Refused && fault.code === 409

/**
 * A form that loses nothing: what was typed stays on the device until the server has accepted it, and is there again
 * when a page with the same `name` opens. `known` is the record as far as it is known by now.
 *
 *     const { form, read, save } = useDraft(`address-${id}`, { name: '', tel: '' })
 *     void read(() => http.get('app/address/info', { id }).then(({ address }) => address))
 *     async function saveAddress() {
 *       await save((_, changes) => http.post('app/address/save', { id, ...changes }))
 *       goBack()
 *     }
 */
export function useDraft<T extends object>(name: string, known: T, options?: Options) {
  // Whoever has handed in something new and left begins the next one, also while that is still on its way.
  if (forms.get(name)?.isHandedIn())
    forgetDraft(name)
  if (!forms.get(name)?.isAlive())
    forms.set(name, effectScope(true).run(() => newDraft(name, known, options)))
  const draft: ReturnType<typeof newDraft<T>> = forms.get(name)
  draft.pages.value++
  onScopeDispose(() => draft.pages.value--)
  return draft
}

function newDraft<T extends object>(name: string, known: T, { whole, told, seen = {} }: Options = {}) {
  /** How many pages, or parts of them, show it. */
  const pages = ref(0)
  const keeper = draftKeeper(name, () => pages.value > 0)
  const { kept, typed, versions = withServerValues({}, seen === true ? known : seen) } = keeper
  const fields = ref(begun(known, kept, typed, versions))
  const form = computed({ get: () => fields.value.form as T, set: form => fields.value.form = form })
  /** Saves, also those that still wait for the record, a choice or the save before; and what of them is being sent. */
  const [saves, requests] = [pendingSaves<T>(), pendingSaves<T>()]
  /** How its record is read. What is new has none. */
  let source: { ask: () => Promise<any>, show: (found: any) => unknown } | undefined
  // Once it has been left, and nothing of it is on its way, the next one asks.
  const reader = loadForEditing(() => source!.ask(), found => (pages.value || saves.last()) && source!.show(found))
  let choice = Promise.resolve()

  if (Object.keys(kept).length && !told)
    toast('已恢复上次未保存的内容')

  // What was opened anew since is kept there.
  const isReplaced = () => source && (forms.get(name)?.form ?? form) !== form
  const keep = () => isReplaced() || keeper.keep(toKeep(fields.value), whole ? form.value : {}, fields.value.versions)
  watch(form, keep, { deep: true, flush: 'sync' })

  const isDisputed = () => Object.keys(fields.value.disputed).length > 0
  async function choose() {
    let staysHere: boolean | undefined
    // Whoever only goes back hasn't said which may get lost.
    while (staysHere === undefined)
      staysHere = await askWhichToKeep(fields.value.disputed, fields.value.stored)
    if (staysHere)
      forgetUnanswered()
    fields.value = chosen(fields.value, staysHere)
  }

  /**
   * Takes the record as the server has it. What was typed stays on top; where the record was changed elsewhere since,
   * its writer is asked which to keep. `guesses` fill its gaps, and are saved with the rest.
   */
  function load(record: T, guesses?: Partial<T>) {
    const isAsked = isDisputed()
    fields.value = loaded(fields.value, known, record, guesses)
    if (isDisputed() && !isAsked)
      choice = choose()
  }

  /**
   * Asks for the record and loads it, also once more before a save: where it hasn't come, or was changed elsewhere
   * meanwhile. It may be gone. Where there is more to do than to load it, `show` does that: a late answer never comes
   * so far.
   */
  function read(ask: () => Promise<T | undefined | void>): Promise<unknown>
  function read<Found>(ask: () => Promise<Found>, show: (found: Found) => unknown): Promise<unknown>
  function read(ask: () => Promise<any>, show = (found?: T): unknown => found && load(found)) {
    source = { ask, show }
    return reader.read()
  }

  /**
   * Ends once the server has accepted, with its answer. What it refuses stays a draft. `changes` is what the record
   * doesn't say yet: a form that sends only that leaves alone what another device has saved meanwhile. Sent along,
   * `typedOver` lets the server refuse where both have changed the same, and the writer is asked which to keep. It
   * compares fields that are sent under their names in the record, also where the call itself names them otherwise.
   * What is `added` by an answer, such as an id, comes into the form.
   */
  async function save<Answer>(send: Send<T, Answer>, added?: (answer: Answer) => Partial<T> | void): Promise<Answer> {
    keeper.refuseOthers()
    // It still follows, and what comes after it, too.
    if (!same(requests.last(), form.value))
      withTimeout(saves.ended()).catch(reportError)
    const saving = saves.add(form.value, Promise.resolve(source && reader.come()).then(() => sendNow(send, added)))
    // Its place may have been given up meanwhile.
    saving.catch(keep)
    return saving
  }

  async function sendNow(...[send, added]: Parameters<typeof save<any>>): Promise<any> {
    await choice
    // One state after the other. The same once more waits for none.
    while (requests.last() && !same(requests.last(), form.value))
      await requests.ended()
    const newcomer = keeper.newcomer()
    if (newcomer)
      return newcomer.then(() => sendNow(send, added))
    keeper.refuseOthers()
    const said = toSend(fields.value) as Partial<T>
    fields.value = sent(fields.value)
    keep()
    const typedOver = source && fields.value.versions
    try {
      return await requests.add(form.value, send(copy(form.value), { ...said, typedOver }).then((answer) => {
        const given = added?.(answer)
        fields.value = accepted(fields.value, said, given)
        noteSaved()
        return answer
      }))
    }
    catch (fault) {
      if (!(fault instanceof ConnectionFault))
        fields.value.unheard = []
      if (!isOutdated(fault) || !Object.keys(typedOver ?? {}).length)
        throw fault
      if (!pages.value)
        throw new Cancelled('what was written on this page waits for the next one')
      await withTimeout(reader.read())
      // Nothing that was typed here: what stands there by now stands here as well.
      if (!isDisputed() && same(fields.value.versions, typedOver))
        fields.value.versions = {}
      return sendNow(send, added)
    }
  }

  return {
    /** Whether it is shown or on its way, and belongs to whoever holds the phone. */
    isAlive: () => (pages.value || saves.last()) && keeper.isHere(),
    /** Only a new record, which is kept whole, is followed by another: an answer or a review is the same one again. */
    isHandedIn: () => whole && !pages.value && !source && !keeper.isForeign() && same(saves.last(), form.value),
    pages,
    form,
    /** Whether something was typed that the server has not accepted yet. */
    changed: computed(() => isChanged(fields.value)),
    load,
    read,
    save,
    /** Ends once the writer has chosen. */
    settled: () => choice,
    /** Ends once nothing is on its way to the server. */
    quiet: saves.ended,
    /** Begins with what is likely, or with nothing: no record says it yet. What was typed stays on top. */
    begin: (blank: T) => void (fields.value = renewed(fields.value, blank)),
    /** Drops what was typed, but for what is on its way: the record may say that by now. */
    forget() {
      fields.value = { ...fields.value, form: copy(saves.last() ?? fields.value.stored), emptied: [], unheard: [] }
    },
  }
}

/** Drops what waits under this name: another page has handed it in. */
export function forgetDraft(name: string) {
  forms.delete(name)
  storage.remove(`draft.${name}`, `draft.origin.${name}`)
}

/** Whoever adds another one begins anew where the last stands among these already: its answer got lost. */
export function forgetArrived(name: string, arrived: object[]) {
  const draft = storage.get(`draft.${name}`) || {}
  const typed = Object.entries(draft)
  if (!typed.length || !arrived.some(one => typed.every(([field, text]) => same(one[field as keyof typeof one], text))))
    return
  // Its save may still go on, and fail: that brings nothing back.
  forms.get(name)?.load(draft)
  forgetDraft(name)
}
