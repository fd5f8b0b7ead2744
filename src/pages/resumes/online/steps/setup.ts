import { requireLogin } from '@/common/login'
import { useNavigation, useQuery } from '@/platform/pages'

/** For pages that are steps in creating the online resume, but can also be opened to edit it later. */
export function useSetup(next: string) {
  void requireLogin()
  const { goBack, replacePage } = useNavigation()
  const { cvId = '', from } = useQuery()
  const isEdit = from === 'edit'
  const finishStep = () => isEdit ? goBack() : replacePage(next, { cvId, from: 'step' })

  return { cvId, isEdit, button: isEdit ? '完成' : '下一步', finishStep }
}
