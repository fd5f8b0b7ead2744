import type { UserJobInfo } from '@domain/records'

/** Changes whenever the job preferences change on which recommended positions depend. */
export function recommendationKey(preferences: Partial<UserJobInfo> = {}) {
  const { identityType, jobType, preferenceCity, preferenceIndustry, preferenceJob } = preferences
  return [identityType, jobType, preferenceCity, preferenceIndustry, preferenceJob].join(' ')
}
