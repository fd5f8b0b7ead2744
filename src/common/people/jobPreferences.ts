import type { UserJobInfo } from '@domain/records'
import { onShow } from '@/platform/pages'
import { useDraft } from '../draft'
import { saveOnBack } from '../saveOnLeave'
import { http } from '../service'
import { loadSession, session } from '../session'

/** The fields of the form. Industries, jobs and cities have pages of their own, which also save them. */
const formOf = ({
  jobType = '',
  jobState = '',
  minSalary = '',
  maxSalary = '',
  toWorkDate = '',
  onceAWeek = '',
  internshipStart = '',
  internshipEnd = '',
}: Partial<UserJobInfo> = {}) => ({
  jobType,
  jobState,
  minSalary,
  maxSalary,
  toWorkDate,
  onceAWeek,
  internshipStart,
  internshipEnd,
})

/** The form for job preferences, which is displayed by `JobPreferencesForm`. */
export function useJobPreferences() {
  const { form, changed, read, save } = useDraft('job-goals', formOf(session.userJobInfo))

  const loadPreferences = () => read(async () => formOf((await loadSession()).userJobInfo))
  onShow(loadPreferences)

  const savePreferences = () => save((_, changes) => http.post('app/user/setPostPreference', changes))
  saveOnBack(() => changed.value, savePreferences)

  return { form, changed, loadPreferences, savePreferences }
}
