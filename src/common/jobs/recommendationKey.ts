import type { UserJobInfo } from '@domain/records'

/**
 * Identifies the job preferences on which recommended positions depend. If it changes, the positions are out of date.
 */
export function recommendationKey(preferences: Partial<UserJobInfo> = {}) {
  const { identityType, jobType, preferenceCity, preferenceIndustry, preferenceJob } = preferences
  return [identityType, jobType, preferenceCity, preferenceIndustry, preferenceJob].join(' ')
}
