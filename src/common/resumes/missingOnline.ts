import { describeMissingFields } from '@domain/resumes/onlineResume'
import { http } from '@/common/service'
import { loadSession } from '@/common/session'

/** A sentence that lists what employers would miss in the online resume; undefined if it is complete. */
export async function missingOnline() {
  const { user, userJobInfo: jobInfo } = await loadSession()
  if (!user?.onlineCvId)
    return '请先创建在线简历'
  const id = user.onlineCvId
  const [{ resume }, { cvBasicEntity: basic }] = await Promise.all([
    http.get('app/cv/getCvInfo', { id }),
    http.get('app/cv/getCvBasicInfo', { resumeId: id }),
  ])
  return describeMissingFields({ basic, user, jobInfo, resume })
}
