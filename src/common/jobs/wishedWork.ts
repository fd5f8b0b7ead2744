import type { UserJobInfo } from '@domain/records'

/** By what the server chooses positions for somebody: as long as it is the same, so are those. */
export function wishedWork(wishes: Partial<UserJobInfo> = {}) {
  const { identityType, jobType, preferenceCity, preferenceIndustry, preferenceJob } = wishes
  return [identityType, jobType, preferenceCity, preferenceIndustry, preferenceJob].join(' ')
}
