import { companyName, experiences } from '@domain/jobs/positions'
import { workYears } from '@domain/questions/prediction'
import { hasLeftSchool } from '@domain/resumes/besideWork'
import { plainLines } from '@domain/richText'
import { httpNoToken } from '../service'
import { loadSession } from '../session'

/** What a position says to those who prepare for its interview. */
async function aimAt(id: string) {
  const { jobInfo } = await httpNoToken.get('app/recruitment/companyjobs/queryJobInfoById', { id })
  const experience = experiences[jobInfo.jobExperience].replace(/^应届生$/, '1年以内').replace(/^在校\/应届生$/, '在校生')
  return {
    companyName: companyName(jobInfo),
    jobName: jobInfo.jobName,
    workYear: workYears.find(entry => entry === experience),
    jobDescription: plainLines(jobInfo.jobDescription),
  }
}

/**
 * What is known already of the work that the user looks for: no form asks for it again. Whoever comes from an open
 * position means that one.
 */
export async function knownAim(positionId?: string) {
  const [{ user, userJobInfo }, position] = await Promise.all([
    loadSession(),
    positionId ? aimAt(positionId) : undefined,
  ])
  const hasLeft = hasLeftSchool(user ?? {})
  return {
    companyName: position?.companyName ?? '',
    // Of several jobs the first is the dearest.
    jobName: position?.jobName || userJobInfo?.preferenceJob.split(',')[0] || user?.targetJob || '',
    /** By it its descriptions are found. Whatever isn't a wish has none. */
    jobId: position ? '' as const : Number(userJobInfo?.preferenceJobId.split(',')[0]) || '' as const,
    isPastSchool: hasLeft || Number(userJobInfo?.identityType) === 2,
    workYear: Number(userJobInfo?.identityType) === 1 && !hasLeft ? '在校生' : position?.workYear ?? '',
    jobDescription: position?.jobDescription ?? '',
  }
}
