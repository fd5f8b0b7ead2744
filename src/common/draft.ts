import type { Ref } from 'vue'
import type { OpenPage } from '@/platform/stack'
import { computed, ref, shallowRef, watch } from 'vue'
import { ask, toast } from '@/platform/dialogs'
import { report } from '@/platform/faults'
import { onBack, usePage } from '@/platform/pages'
import { stack } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { isLoggedIn } from './login'

declare module '@/platform/storage' {
  interface Keys {
    [draft: `draft.${string}`]: object
    /** Whose drafts they are. */
    draftsOf: string
  }
}

/** What somebody else has typed on this phone is not for this user. */
export function keepDraftsOf(userDesId: string) {
  if (![userDesId, ''].includes(storage.get('draftsOf')))
    storage.remove('unanswered', ...storage.keys<`draft.${string}`>('draft.'))
  storage.set('draftsOf', userDesId)
}

export const copy = <T>(value: T): T => JSON.parse(JSON.stringify(value))
const same = (one: unknown, other: unknown) => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')

/**
 * A form that loses nothing: what was typed stays on the device until the server has accepted it, and is there again
 * when a page with the same `name` opens. `known` is the record as far as it is known by now. `whole` keeps all of the
 * form there, not only what was changed.
 *
 *     const { form, load, save } = useDraft(`address-${id}`, { name: '', tel: '' })
 *     void http.get('app/address/info', { id }).then(({ address }) => load(address))
 *     async function saveAddress() {
 *       await save(form => http.post('app/address/save', form))
 *       goBack()
 *     }
 */
export function useDraft<T extends object>(name: string, known: T, { whole = false } = {}) {
  const key = `draft.${name}` as const
  // Whoever has signed out isn't read by the next guest.
  const kept = ((isLoggedIn() || !storage.get('draftsOf')) && storage.get(key)) || {}
  const stored = shallowRef(copy(known))
  const form = ref({ ...copy(known), ...copy(kept) }) as Ref<T>

  const changes = computed(() => {
    const fields = Object.entries(form.value).filter(([field, value]) => !same(value, stored.value[field as keyof T]))
    return Object.fromEntries(fields) as Partial<T>
  })
  const changed = computed(() => Object.keys(changes.value).length > 0)
  const keep = () => changed.value ? storage.set(key, copy(whole ? form.value : changes.value)) : storage.remove(key)
  watch(changes, keep, { flush: 'sync' })
  let filledIn: Partial<T> = {}
  if (Object.keys(kept).length)
    toast('已恢复上次未保存的内容')

  return {
    form,
    /** Whether something was typed that the server has not accepted yet. */
    changed,
    /**
     * Takes the record as the server has it; what was typed stays on top. `guesses` fill its gaps, and are saved with
     * the rest.
     */
    load(record: T, guesses: Partial<T> = {}) {
      const typed = copy(changes.value)
      const gaps = Object.entries(guesses).filter(([field, guess]) => guess && !record[field as keyof T])
      filledIn = Object.fromEntries(gaps) as Partial<T>
      stored.value = { ...copy(record), ...filledIn }
      form.value = { ...copy(stored.value), ...typed }
    },
    /** Drops what was typed. */
    forget: () => form.value = copy(stored.value),
    /**
     * Ends once the server has accepted, with its answer. What it refuses stays a draft. `changes` is what the record
     * doesn't say yet: a form that sends only that leaves alone what another device has saved meanwhile.
     */
    async save<Answer>(send: (form: T, changes: Partial<T>) => Promise<Answer>) {
      const sent = copy(form.value)
      const answer = await send(sent, { ...filledIn, ...copy(changes.value) })
      stored.value = { ...stored.value, ...sent }
      filledIn = {}
      return answer
    },
  }
}

/** Going back saves first. Where that fails the user decides, and the draft stays on the device either way. */
export function saveOnBack(changed: () => boolean, save: () => Promise<unknown>) {
  const page = usePage()
  onBack(async () => changed() && !await savedOrLeft(page, save))
}

/** Whether the page may close: it was saved, or the user leaves all the same. */
export async function savedOrLeft(page: OpenPage, save: () => Promise<unknown>) {
  try {
    await save()
    return true
  }
  catch (fault) {
    // The save button, tapped just before, has closed the page.
    if (!stack.includes(page))
      return true
    // The question below says the rest.
    report(fault)
  }
  return !!await ask('内容已暂存在本机，下次打开可以继续编辑。', { title: '还没有保存成功', yes: '先离开', no: '继续编辑' })
}
