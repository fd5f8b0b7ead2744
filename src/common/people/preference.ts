import type { Choice } from '@/common/choices'
import { computed, ref } from 'vue'
import { useDraft } from '@/common/draft'
import { http } from '@/common/service'
import { loadSession, session } from '@/common/session'

/** Splits names and ids as they are stored: in two texts, separated by ",". */
function choicesOf(names: string, ids: string): Choice[] {
  const allIds = ids.split(',')
  return names ? names.split(',').map((name, index) => ({ id: allIds[index] ?? '', name })) : []
}

/** The cities, industries or jobs that the user looks for. */
export function usePreference(kind: 'City' | 'Industry' | 'Job') {
  const saved = () => ({
    names: session.userJobInfo?.[`preference${kind}`] ?? '',
    ids: session.userJobInfo?.[`preference${kind}Id`] ?? '',
  })
  const { form, load, read, save: saveDraft, discard } = useDraft(`preference-${kind}`, saved())
  /** Whether the stored choice was loaded. Until then the user can't choose, as that would replace it unseen. */
  const isKnown = ref(!!session.user)
  void read(loadSession, () => {
    load(saved())
    isKnown.value = true
  })

  const chosen = computed({
    get: () => choicesOf(form.value.names, form.value.ids),
    set: list => form.value = { names: list.map(({ name }) => name).join(), ids: list.map(({ id }) => id).join() },
  })

  /** Saves the choice, together with other fields. */
  const save = (more: object = {}) => saveDraft(async ({ names, ids }, { typedOver }) => {
    const wished = { [`preference${kind}`]: names, [`preference${kind}Id`]: ids }
    const over = { typedOver: { [`preference${kind}`]: typedOver?.names } }
    await http.post('app/user/setPostPreference', { ...wished, ...over, ...more })
    Object.assign(session.userJobInfo ?? {}, wished)
  })

  return { isKnown, chosen, save, discard }
}
