import { ref } from 'vue'
import { API_UPDATE_CV_BASIC_INFO_BY_REAUMEID, API_UPDATE_SETPOSTPREFERENCE } from '@/common/config'
import { usePreference } from '@/common/people/preference'
import { isUnanswered } from '@/common/sendOnce'
import { http } from '@/common/service'
import { message } from '@/platform/dialogs'
import { onBack, useNavigation, useQuery } from '@/platform/pages'
import { stack } from '@/platform/stack'

const whenEmpty = { City: '请先选择城市', Industry: '请先选择目标行业', Job: '' }

/**
 * A picker either collects what the user looks for, or writes one choice into the resume that it was opened for. A form
 * may have `asked` for one, too.
 */
export function useGoal(kind: keyof typeof whenEmpty, asked = false) {
  const { goBack, replacePage } = useNavigation()
  const { cvId, cvLang, value, from = kind === 'City' && cvId ? 'goalsUpdate' : '' } = useQuery()
  const forResume = from.startsWith('goalsUpdate')
  /** One choice shows what stands there now, not what the user looks for. */
  const { isKnown, chosen, save, forget } = forResume || asked
    ? { isKnown: ref(true), chosen: ref(value ? [{ id: value, name: value }] : []), save: () => {}, forget: () => {} }
    : usePreference(kind)
  // Whoever goes back without saving finds what they had. What was saved without a connection waits here.
  onBack(() => {
    if (!isUnanswered(`POST ${API_UPDATE_SETPOSTPREFERENCE}`))
      forget()
    return false
  })

  async function saveAndBack() {
    if (!chosen.value.length && whenEmpty[kind])
      return message(whenEmpty[kind])
    await save()
    if (stack.length > 1)
      return goBack()
    // Opened by its address, it leads to whose choice it is.
    const asker = { jobSet: '/pages/recruitment/jobSet', jobInfo: '/pages/user/jobInfo' }[from]
    await (asker ? replacePage(asker) : replacePage('/pages/onlinecv/basic/jobGoals', { cvId, from: 'edit' }))
  }

  async function writeIntoResume(field: 'nowCityName' | 'targetCityName' | 'expectIndustry' | 'expectJob', value: string) {
    await http.post(API_UPDATE_CV_BASIC_INFO_BY_REAUMEID, { resumeId: cvId, [field]: value })
    await goBack(value)
  }

  return { from, forResume, english: cvLang === '1', isKnown, chosen, saveAndBack, writeIntoResume }
}
