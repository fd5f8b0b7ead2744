import type { Choice } from '@/common/choices'
import { ref } from 'vue'
import { API_UPDATE_SETPOSTPREFERENCE } from '@/common/config'
import { http } from '@/common/service'
import { loadSession, session } from '@/common/session'

/** Choices as records keep them: names joined by ",", and beside them their ids in the same order. */
function separated(names?: string | null, ids?: string | null): Choice[] {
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

  /** Sends the list, with what belongs to it. */
  const save = (more: object = {}) => http.post(API_UPDATE_SETPOSTPREFERENCE, {
    [`preference${kind}`]: chosen.value.map(({ name }) => name).join(),
    [`preference${kind}Id`]: chosen.value.map(({ id }) => id).join(),
    ...more,
  })

  return { chosen, save }
}
