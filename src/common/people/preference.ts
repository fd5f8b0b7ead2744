import type { Choice } from '@/common/choices'
import { computed, ref } from 'vue'
import { API_UPDATE_SETPOSTPREFERENCE } from '@/common/config'
import { useDraft } from '@/common/draft'
import { http } from '@/common/service'
import { loadSession, session } from '@/common/session'

/** Choices as records keep them: names joined by ",", and beside them their ids in the same order. */
function separated(names: string, ids: string): Choice[] {
  const all = ids.split(',')
  return names ? names.split(',').map((name, index) => ({ id: all[index] ?? '', name })) : []
}

/** The cities, industries or jobs that the user looks for. */
export function usePreference(kind: 'City' | 'Industry' | 'Job') {
  const saved = () => ({
    names: session.userJobInfo?.[`preference${kind}`] ?? '',
    ids: session.userJobInfo?.[`preference${kind}Id`] ?? '',
  })
  const { form, load, read, save: saveDraft, forget } = useDraft(`preference-${kind}`, saved())
  /** Before that, a choice would replace unseen what somebody looks for already. */
  const isKnown = ref(!!session.user)
  void read(loadSession, () => {
    load(saved())
    isKnown.value = true
  })

  const chosen = computed({
    get: () => separated(form.value.names, form.value.ids),
    set: list => form.value = { names: list.map(({ name }) => name).join(), ids: list.map(({ id }) => id).join() },
  })

  /** Sends the list, with what belongs to it. */
  const save = (more: object = {}) => saveDraft(async ({ names, ids }, { typedOver }) => {
    const wished = { [`preference${kind}`]: names, [`preference${kind}Id`]: ids }
    const over = { typedOver: { [`preference${kind}`]: typedOver?.names } }
    await http.post(API_UPDATE_SETPOSTPREFERENCE, { ...wished, ...over, ...more })
    Object.assign(session.userJobInfo ?? {}, wished)
  })

  return { isKnown, chosen, save, forget }
}
