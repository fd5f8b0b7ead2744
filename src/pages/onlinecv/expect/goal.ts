import type { Choice } from '@/common/choices'
import { ref } from 'vue'
import { API_UPDATE_CV_BASIC_INFO_BY_REAUMEID } from '@/common/config'
import { usePreference } from '@/common/people/preference'
import { http } from '@/common/service'
import { message } from '@/platform/dialogs'
import { useNavigation, useQuery } from '@/platform/pages'

const whenEmpty = { City: '请先选择城市', Industry: '请先选择目标行业', Job: '' }

/** A picker either collects what the user looks for, or writes one choice into the resume that it was opened for. */
export function useGoal(kind: keyof typeof whenEmpty) {
  const { goBack } = useNavigation()
  const { cvId, cvLang, value, from = kind === 'City' && cvId ? 'goalsUpdate' : '' } = useQuery()
  const forResume = from.startsWith('goalsUpdate')
  const { chosen: wished, save } = usePreference(kind)
  /** One choice shows what stands there now, not what the user looks for. */
  const known = ref<Choice[]>(value ? [{ id: value, name: value }] : [])
  const chosen = forResume || from === 'addAddress' ? known : wished

  async function saveAndBack() {
    if (!chosen.value.length && whenEmpty[kind])
      return message(whenEmpty[kind])
    await save()
    await goBack()
  }

  async function writeIntoResume(field: 'nowCityName' | 'targetCityName' | 'expectIndustry' | 'expectJob', value: string) {
    await http.post(API_UPDATE_CV_BASIC_INFO_BY_REAUMEID, { resumeId: cvId, [field]: value })
    await goBack(value)
  }

  return { from, forResume, english: cvLang === '1', chosen, saveAndBack, writeIntoResume }
}
