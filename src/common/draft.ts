import type { Versions } from '@domain/versions'
import type { Ref } from 'vue'
import { computed, effectScope, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { Cancelled, ConnectionFault, Refused, report } from '@/platform/faults'
import { storage } from '@/platform/storage'
import { isLoggedIn } from './login'
import { keepFor } from './owner'
import { inTime, noteSaved, reading } from './reading'
import { sayAnew } from './repeats'
import { loadSession } from './session'
import { askWhichStays, heard, isNewer, withSent } from './versions'

// What is typed has one home, the form of its record. The app holds it and not the page: whoever opens it again while
// it is open, or something of it is on its way, goes on in the same one. It alone keeps what was typed on the device,
// and it alone sends, one state after the other, until the server has the newest.

declare module '@/platform/storage' {
  interface Keys {
    [draft: `draft.${string}`]: object
    /** Which fields of a draft were typed, and over what. */
    [origin: `draft.origin.${string}`]: { typed: string[], versions: Versions }
  }
}

export const copy = <T>(value: T): T => JSON.parse(JSON.stringify(value))
const same = (one: unknown, other: unknown) => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')

/** What was changed in a form, and what all of it was typed over. */
type Changes<T> = Partial<T> & { typedOver?: Versions }
type Send<T, Answer> = (form: T, changes: Changes<T>) => Promise<Answer>

interface Options {
  /** Keeps all of the form on the device, not only what was changed. */
  whole?: boolean
  /** What is told already only waits for its page: nobody hears that it is back. */
  told?: boolean
  /** What whoever types has seen: all of `known`, or only these fields. What else stands there, they may keep. */
  seen?: true | object
}

/** The forms by their names. */
const forms = new Map<string, any>()

/** The server has refused to replace what was written on another device since. */
export const isOutdated = (fault: unknown) => fault instanceof Refused && fault.code === 409

/** Another account has signed in meanwhile, say in another tab. */
export class OfAnother extends Refused {}

function pick<T extends object>(fields: T, isWanted: (field: keyof T & string, value: unknown) => unknown) {
  const wanted = Object.entries(fields).filter(([field, value]) => isWanted(field as keyof T & string, value))
  return Object.fromEntries(wanted) as Partial<T>
}

/** Whose login has run out isn't read by the next guest. */
const isOwn = () => isLoggedIn() || !storage.get('draftsOf')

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
  const former: Draft<T> | undefined = forms.get(name)
  const draft = former?.isAlive() ? former : effectScope(true).run(() => newDraft(name, known, options))!
  forms.set(name, draft)
  draft.showAsLongAsHere()
  return draft
}
type Draft<T extends object> = ReturnType<typeof newDraft<T>>

function newDraft<T extends object>(name: string, known: T, { whole, told, seen }: Options = {}) {
  /** The login that it began with, or a later one of which it is known whose it is. */
  let token = storage.get('token')
  /** How many pages, or parts of them, show it. */
  let shown = 0
  const key = `draft.${name}` as const
  const originKey = `draft.origin.${name}` as const
  /** Whom this belongs to. What a guest has begun is theirs who sign in then. */
  let owner = ''
  // Another tab may sign them out before anything is typed here, or while a word still stands open.
  watch(() => storage.get('draftsOf'), (_, before) => {
    owner ||= before === storage.get('pagesOf') ? before : ''
  }, { flush: 'sync' })
  function isForeign() {
    const now = storage.get('draftsOf')
    owner ||= isLoggedIn() ? now : ''
    // Until the account has come that has signed in since, it may be anybody's.
    return !!owner && (now ? owner !== now : !shown && isLoggedIn())
  }
  const signedOut = () =>
    shown ? new OfAnother('现在登录的是另一个账号，这里写的没有保存') : new Cancelled('its writer has signed out')
  const kept: Partial<T> = copy((isOwn() && storage.get(key)) || {})
  const origin = (isOwn() && storage.get(originKey))
    || { typed: Object.keys(kept), versions: heard({}, seen === true ? known : seen ?? {}) }
  /** What each field was typed over. */
  let { versions } = origin
  /** What was typed on an earlier visit, until the record comes. */
  let restored = pick(kept, field => origin.typed.includes(field))
  /** What was typed here and changed elsewhere, until its writer has chosen. */
  let disputed: Partial<T> = {}
  let settling = Promise.resolve()
  /** How its record is read. What is new has none. */
  let asked: { ask: () => Promise<any>, show: (found: any) => unknown } | undefined
  /** What was to be saved last. */
  let wanted: T | undefined
  /** The requests on their way, and the one state that they all send. */
  const underway = new Set<Promise<unknown>>()
  let sending: T | undefined
  /** Saves that haven't ended, and the end of the last. */
  let ahead = 0
  let queue: Promise<unknown> = Promise.resolve()
  // Once it has been left, and nothing of it is on its way, the next one asks.
  const reader = reading(() => asked!.ask(), found => shown + ahead > 0 && asked!.show(found))
  /** The record as the server has it, as far as that is known. */
  const stored = shallowRef({ ...copy(known), ...pick(kept, field => !(field in restored)) })
  const form = ref({ ...copy(known), ...copy(kept) }) as Ref<T>

  /** What of a record was sent last and got no answer: nobody knows whether it stands there. */
  const unheard = shallowRef<Partial<T>>({})
  const changes = computed(() =>
    pick(form.value, (field, value) => field in unheard.value || !same(value, stored.value[field])))
  const changed = computed(() => Object.keys(changes.value).length > 0)
  /** Also fields that were emptied, while the record that they stood in hasn't come. */
  const allTyped = (): Partial<T> =>
    copy({ ...disputed, ...pick(restored, (field, value) => same(value, form.value[field])), ...changes.value })

  /** What this form has kept on the device last. */
  let last: object | '' = kept
  function keep() {
    const latest = forms.get(name)
    // What was opened anew since is kept there.
    if (isForeign() || (asked && latest && latest.form !== form))
      return
    const fields = allTyped()
    const typed = Object.keys(fields)
    const draft = typed.length ? whole ? { ...copy(form.value), ...fields } : fields : ''
    const waiting = storage.get(key)
    // Another tab keeps something newer there.
    if (waiting && !same(waiting, last) && (!draft || same(draft, last)))
      return
    last = draft
    keepFor(owner, { [key]: draft, [originKey]: draft && { typed, versions } })
  }
  watch(form, keep, { deep: true, flush: 'sync' })
  /** Guesses that the record doesn't hold yet. */
  let filledIn: Partial<T> = {}
  if (Object.keys(kept).length && !told)
    toast('已恢复上次未保存的内容')

  function show(record: T, guesses: Partial<T>, typed: Partial<T>) {
    // 0 is an answer, too.
    filledIn = pick(guesses, (field, guess) => guess && (record[field] ?? '') === '')
    restored = {}
    unheard.value = {}
    stored.value = { ...copy(record), ...filledIn }
    form.value = { ...copy(stored.value), ...typed }
  }

  async function settle() {
    let staysHere: boolean | undefined
    // Whoever only goes back hasn't said which may get lost.
    while (staysHere === undefined)
      staysHere = await askWhichStays(disputed, stored.value)
    const typed = disputed
    disputed = {}
    versions = heard(versions, pick(stored.value, field => field in typed))
    if (staysHere) {
      sayAnew()
      form.value = { ...form.value, ...typed }
    }
    keep()
  }

  /**
   * Takes the record as the server has it. What was typed stays on top; where the record was changed elsewhere since,
   * its writer is asked which to keep. `guesses` fill its gaps, and are saved with the rest.
   */
  function load(record: T, guesses: Partial<T> = {}) {
    const isAsked = Object.keys(disputed).length > 0
    const typed = allTyped()
    disputed = pick(typed, (field, value) => isNewer(versions[field], record[field], value))
    versions = heard(versions, pick({ ...known, ...record }, field => !(field in disputed)))
    show(record, guesses, pick(typed, field => !(field in disputed)))
    if (Object.keys(disputed).length && !isAsked)
      settling = settle()
  }

  /**
   * Asks for the record and loads it, also once more before a save: where it hasn't come, or was changed elsewhere
   * meanwhile. It may be gone. Where there is more to do than to load it, `show` does that: a late answer never comes
   * so far.
   */
  function read(ask: () => Promise<T | undefined | void>): Promise<unknown>
  function read<Found>(ask: () => Promise<Found>, show: (found: Found) => unknown): Promise<unknown>
  function read(ask: () => Promise<any>, show = (found?: T): unknown => found && load(found)) {
    asked = { ask, show }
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
    if (isForeign())
      throw signedOut()
    ahead++
    wanted = copy(form.value)
    const before = queue
    const saving = Promise.resolve(asked && reader.come()).then(() => sendNow(send, added)).finally(() => ahead--)
    queue = Promise.allSettled([queue, saving])
    // Its place may have been given up meanwhile.
    saving.catch(keep)
    // It still follows, and what comes after it, too.
    if (!same(sending, wanted))
      inTime(before).catch(report)
    return saving
  }

  async function sendNow(...[send, added]: Parameters<typeof save<any>>): Promise<any> {
    await settling
    // One state after the other. The same once more is the same request.
    while (underway.size && !same(sending, form.value))
      await Promise.allSettled(underway)
    const now = storage.get('token')
    // Somebody has signed in since, say in another tab: who that is must have come first.
    if (now && token !== now) {
      await inTime(loadSession())
      token = now
      return sendNow(send, added)
    }
    if (isForeign() || (!shown && !isLoggedIn()))
      throw signedOut()
    const sent = sending = copy(form.value)
    const said = copy({ ...filledIn, ...changes.value })
    unheard.value = pick(changes.value, field => field in versions)
    versions = withSent(versions, sent as Record<string, unknown>)
    keep()
    const typedOver = asked && versions
    async function exchange() {
      const answer = await send(sent, { ...said, typedOver })
      const given = added?.(answer)
      restored = {}
      filledIn = {}
      unheard.value = {}
      // The rest may have come anew meanwhile.
      stored.value = { ...stored.value, ...said, ...given }
      versions = heard(versions, stored.value)
      form.value = { ...form.value, ...given }
      noteSaved()
      return answer
    }
    const exchanging: Promise<any> = exchange().finally(() => underway.delete(exchanging))
    underway.add(exchanging)
    try {
      return await exchanging
    }
    catch (fault) {
      if (!(fault instanceof ConnectionFault))
        unheard.value = {}
      if (!isOutdated(fault) || !Object.keys(typedOver ?? {}).length)
        throw fault
      if (!shown)
        throw new Cancelled('what was written on this page waits for the next one')
      await inTime(reader.read())
      // Nothing that was typed here: what stands there by now stands here as well.
      if (!Object.keys(disputed).length && same(versions, typedOver))
        versions = {}
      return sendNow(send, added)
    }
  }

  return {
    /** Whether it is shown or on its way, and belongs to whoever holds the phone. */
    isAlive: () => shown + ahead > 0 && !isForeign() && (!token || isLoggedIn()),
    /** Only a new record, which is kept whole, is followed by another: an answer or a review is the same one again. */
    isHandedIn: () => whole && ahead > 0 && !shown && !asked && !isForeign() && same(wanted, form.value),
    showAsLongAsHere() {
      shown++
      onScopeDispose(() => shown--)
    },
    form,
    /** Whether something was typed that the server has not accepted yet. */
    changed,
    load,
    read,
    save,
    /** Ends once the writer has chosen. */
    settled: () => settling,
    /** Ends once nothing is on its way to the server. */
    quiet: () => queue,
    /** Begins with what is likely, or with nothing: no record says it yet. What was typed stays on top. */
    begin(blank: T) {
      versions = {}
      show(blank, {}, allTyped())
    },
    /** Drops what was typed, but for what is on its way: the record may say that by now. */
    forget() {
      restored = {}
      unheard.value = {}
      form.value = copy(ahead && wanted ? wanted : stored.value)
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
