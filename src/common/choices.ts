import type { Ref } from 'vue'
import { computed, ref } from 'vue'
import { message } from '@/platform/dialogs'
import { API_UPDATE_SETPOSTPREFERENCE } from './config'
import { accepted, http } from './service'
import { loadSession, session } from './session'

/** Something picked from a table. The name counts; the id travels along. */
export interface Choice { id: number | string, name: string }

const numbers = ['零', '一', '两', '三', '四', '五']

/** The list that a picker collects, in the order picked and never longer than `limit`. */
export function useChoices(chosen: Ref<Choice[]>, limit: () => number) {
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

  return { names, add, remove, toggle }
}

/** Choices as records keep them: names joined by ",", and beside them their ids in the same order. */
export function separated(names?: string | null, ids?: string | null): Choice[] {
  const all = ids?.split(',') ?? []
  return names ? names.split(',').map((name, index) => ({ id: all[index] ?? '', name })) : []
}

/** The cities, industries or jobs that the user looks for. */
export function usePreference(kind: 'City' | 'Industry' | 'Job') {
  const saved = () => separated(session.userJobInfo?.[`preference${kind}`], session.userJobInfo?.[`preference${kind}Id`])
  const chosen = ref(saved())
  const before = chosen.value
  // What the user has picked meanwhile stays.
  void loadSession().then(() => chosen.value === before && (chosen.value = saved()))

  /** Answers whether the server took the list, with what belongs to it. */
  async function save(more: object = {}) {
    return accepted(await http.post(API_UPDATE_SETPOSTPREFERENCE, {
      [`preference${kind}`]: chosen.value.map(({ name }) => name).join(),
      [`preference${kind}Id`]: chosen.value.map(({ id }) => id).join(),
      ...more,
    }))
  }

  return { chosen, save }
}
