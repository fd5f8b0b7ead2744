import type { UserJobInfo } from '@domain/records'

/** Changes whenever the job preferences change on which recommended positions depend. */
export function wishedWork(wishes: Partial<UserJobInfo> = {}) {
  const { identityType, jobType, preferenceCity, preferenceIndustry, preferenceJob } = wishes
  return [identityType, jobType, preferenceCity, preferenceIndustry, preferenceJob].join(' ')
}
