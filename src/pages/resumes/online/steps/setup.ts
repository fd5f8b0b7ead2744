import { membersOnly } from '@/common/login'
import { useNavigation, useQuery } from '@/platform/pages'

/** A part of the online resume: a step that leads on to the `next` one, or opened from the home to edit. */
export function useSetup(next: 'jobGoals0318' | 'basicPersonal' | 'basicEdu') {
  void membersOnly()
  const { goBack, replacePage } = useNavigation()
  const { cvId = '', from } = useQuery()
  const isEdit = from === 'edit'
  const goOn = () => isEdit ? goBack() : replacePage(next, { cvId, from: 'step' })

  return { cvId, isEdit, button: isEdit ? '完成' : '下一步', goOn }
}
