import { API_UPDATE_CV_BASIC_INFO_BY_REAUMEID } from '@/common/config'
import { usePreference } from '@/common/people/preference'
import { accepted, http } from '@/common/service'
import { message } from '@/platform/dialogs'
import { goBack, usePage } from '@/platform/pages'
import { top } from '@/platform/stack'

const whenEmpty = { City: '请先选择城市', Industry: '请先选择目标行业', Job: '' }

/** A picker either collects what the user looks for, or writes one choice into the resume that it was opened for. */
export function useGoal(kind: keyof typeof whenEmpty) {
  const page = usePage()
  const { cvId, cvLang, from = kind === 'City' && cvId ? 'goalsUpdate' : '' } = page.query
  const { chosen, save } = usePreference(kind)

  async function saveAndBack() {
    if (!chosen.value.length && whenEmpty[kind])
      return message(whenEmpty[kind])
    if (await save() && page === top.value)
      await goBack()
  }

  async function writeIntoResume(field: 'nowCityName' | 'targetCityName' | 'expectIndustry' | 'expectJob', value: string) {
    if (accepted(await http.post(API_UPDATE_CV_BASIC_INFO_BY_REAUMEID, { resumeId: cvId, [field]: value })) && page === top.value)
      await goBack(value)
  }

  return { from, forResume: from.startsWith('goalsUpdate'), english: cvLang === '1', chosen, saveAndBack, writeIntoResume }
}
