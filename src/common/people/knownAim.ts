import { hasLeftSchool } from '@domain/resumes/besideWork'
import { loadSession } from '../session'

/** What is known already of the work that the user looks for: no form asks for it again. */
export async function knownAim() {
  const { user, userJobInfo } = await loadSession()
  const hasLeft = hasLeftSchool(user ?? {})
  return {
    // Of several jobs the first is the dearest.
    jobName: userJobInfo?.preferenceJob.split(',')[0] || user?.targetJob || '',
    jobId: Number(userJobInfo?.preferenceJobId.split(',')[0]) || '' as const,
    isPastSchool: hasLeft || Number(userJobInfo?.identityType) === 2,
    workYear: Number(userJobInfo?.identityType) === 1 && !hasLeft ? '在校生' : '',
  }
}
