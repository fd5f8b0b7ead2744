import { missingFields } from '@domain/resumes/onlineResume'
import { membersOnly } from '@/common/login'
import { loadBasic, loadResume } from '@/common/resumes/editSession'
import { loadSession } from '@/common/session'
import { useNavigation, useQuery } from '@/platform/pages'

/** The steps after the first, with the part that each of them completes. */
const steps = { jobGoals0318: 'jobGoals', basicPersonal: 'personal', basicEdu: 'education' } as const
type Step = keyof typeof steps

/** A part of the online resume: a step that leads on to the `next` one, or opened from the home to edit. */
export function useSetup(next: Step) {
  void membersOnly()
  const { goBack, replacePage } = useNavigation()
  const { cvId = '', from } = useQuery()
  const isEdit = from === 'edit'

  /** What is known isn't asked again. */
  async function stepThatLacks() {
    const [resume, basic, { user, userJobInfo }] = await Promise.all([loadResume(cvId), loadBasic(cvId), loadSession()])
    const missing = missingFields({ basic, user, jobInfo: userJobInfo, resume })
    const names = Object.keys(steps) as Step[]
    return names.slice(names.indexOf(next)).find(name => missing[steps[name]].length || (name === 'basicEdu' && !resume?.info[0].education.length))
  }

  async function goOn() {
    if (isEdit)
      return goBack()
    await replacePage(await stepThatLacks() ?? '/pages/onlinecv/onlineCv', { cvId, from: 'step' })
  }

  return { cvId, isEdit, button: isEdit ? '完成' : '下一步', goOn }
}
