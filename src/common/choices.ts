import type { Ref } from 'vue'
import { computed } from 'vue'
import { message } from '@/platform/dialogs'

/** An entry that can be selected. Entries are compared by name. */
export interface Choice { id: number | string, name: string }

export interface Suggestion {
  id?: number | string
  value: string
  /** Shown in a second line below `value`. */
  note?: string
}

export type Lookup = (text: string) => Promise<Suggestion[]>

const chineseNumbers = ['零', '一', '两', '三', '四', '五']

/**
 * The selection of a picker, with at most `limit` entries. If `limit` is 0, nothing is selected: each entry is passed
 * to `onPick` instead. `searchText` is the text of the picker's search field.
 */
export function useChoices<Entry extends Choice>(
  chosen: Ref<Choice[]>,
  limit: () => number,
  searchText: Ref<string>,
  onPick: (entry: Entry) => void,
) {
  const names = computed(() => new Set(chosen.value.map(({ name }) => name)))

  function remove(name: string) {
    chosen.value = chosen.value.filter(choice => choice.name !== name)
  }

  function add({ id, name }: Choice) {
    if (names.value.has(name))
      return
    if (names.value.size >= limit())
      message(`最多选择${chineseNumbers[limit()] ?? limit()}个`)
    else
      chosen.value = [...chosen.value, { id, name }]
  }

  const toggle = (choice: Choice) => names.value.has(choice.name) ? remove(choice.name) : add(choice)

  /** Selects an entry, or passes it to `onPick`, and clears the search field. */
  function pick(entry: Entry, select = toggle) {
    searchText.value = ''
    if (limit())
      select(entry)
    else
      onPick(entry)
  }

  return { names, add, remove, pick }
}
