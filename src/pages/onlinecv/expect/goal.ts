import { API_UPDATE_CV_BASIC_INFO_BY_REAUMEID } from '@/common/config'
import { accepted, http } from '@/common/service'
import { goBack, useQuery } from '@/platform/pages'

/** A picker either collects what the user looks for, or writes one choice into the resume that it was opened for. */
export function useGoal() {
  const { from = '', cvId, cvLang } = useQuery()

  async function writeIntoResume(field: 'nowCityName' | 'targetCityName' | 'expectIndustry' | 'expectJob', value: string) {
    if (accepted(await http.post(API_UPDATE_CV_BASIC_INFO_BY_REAUMEID, { resumeId: cvId, [field]: value })))
      void goBack(value)
  }

  return { from, forResume: from.startsWith('goalsUpdate'), english: cvLang === '1', writeIntoResume }
}
