import type { Ref } from 'vue'
import { computed } from 'vue'
import { message } from '@/platform/dialogs'

/** Something picked from a table. The name counts; the id travels along. */
export interface Choice { id: number | string, name: string }

export interface Suggestion {
  id?: number | string
  value: string
  /** A second line under it. */
  note?: string
}

export type Lookup = (text: string) => Promise<Suggestion[]>

const numbers = ['零', '一', '两', '三', '四', '五']

/**
 * The list that a picker collects, in the order picked and never longer than `limit`. Without one it collects nothing:
 * what is picked is told to `tell`.
 */
export function useChoices<Entry extends Choice>(
  chosen: Ref<Choice[]>,
  limit: () => number,
  text: Ref<string>,
  tell: (entry: Entry) => void,
) {
  const names = computed(() => new Set(chosen.value.map(({ name }) => name)))

  function remove(name: string) {
    chosen.value = chosen.value.filter(one => one.name !== name)
  }

  function add({ id, name }: Choice) {
    if (names.value.has(name))
      return
    if (names.value.size >= limit())
      message(`最多选择${numbers[limit()] ?? limit()}个`)
    else
      chosen.value = [...chosen.value, { id, name }]
  }

  const toggle = (choice: Choice) => names.value.has(choice.name) ? remove(choice.name) : add(choice)

  /** What has been typed in the search goes: it was only to find this, or is a word that the tap has ended. */
  function pick(entry: Entry, collect = toggle) {
    text.value = ''
    if (limit())
      collect(entry)
    else
      tell(entry)
  }

  return { names, add, remove, pick }
}
