import { identityTypes } from '@domain/people/identityTypes'
import { hasLeftSchool } from '@domain/resumes/studentStatus'
import { loadSession } from '../session'

/** The job that the user looks for, according to their account, for prefilling forms. */
export async function targetJobFromAccount() {
  const { user, userJobInfo } = await loadSession()
  const hasLeft = hasLeftSchool(user ?? {})
  return {
    // `preferenceJob` lists several jobs, the most wanted one first.
    jobName: userJobInfo?.preferenceJob.split(',')[0] || user?.targetJob || '',
    jobId: Number(userJobInfo?.preferenceJobId.split(',')[0]) || '' as const,
    industryName: userJobInfo?.preferenceIndustry.split(',')[0] ?? '',
    isPastSchool: hasLeft || Number(userJobInfo?.identityType) === identityTypes.employed,
    workYear: Number(userJobInfo?.identityType) === identityTypes.student && !hasLeft ? '在校生' : '',
  }
}
