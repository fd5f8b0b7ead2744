import { loadSession } from '../session'

/** What the user has said already of the work that they look for: no form asks for it again. */
export async function knownAim() {
  const { user, userJobInfo } = await loadSession()
  return {
    // Of several jobs the first is the dearest.
    jobName: userJobInfo?.preferenceJob.split(',')[0] || user?.targetJob || '',
    workYear: Number(userJobInfo?.identityType) === 1 ? '在校生' : '',
  }
}
