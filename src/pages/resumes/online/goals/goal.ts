import { ref } from 'vue'
import { usePreference } from '@/common/people/preference'
import { isUnanswered } from '@/common/sendOnce'
import { http } from '@/common/service'
import { message } from '@/platform/dialogs'
import { onBack, useNavigation, useQuery } from '@/platform/pages'
import { stack } from '@/platform/stack'

const emptyMessages = { City: '请先选择城市', Industry: '请先选择目标行业', Job: '' }

/**
 * For pages on which the user chooses cities, industries or jobs: several as job preferences, or a single one for a
 * resume or, if `forForm` is set, for a form on another page.
 */
export function useGoal(kind: keyof typeof emptyMessages, forForm = false) {
  const { goBack, replacePage } = useNavigation()
  const { cvId, cvLang, value, from = kind === 'City' && cvId ? 'goalsUpdate' : '' } = useQuery()
  const forResume = from.startsWith('goalsUpdate')
  /** For a single choice, the current value is selected, and not the user's job preferences. */
  const { isKnown, chosen, save, discard } = forResume || forForm
    ? { isKnown: ref(true), chosen: ref(value ? [{ id: value, name: value }] : []), save: () => {}, discard: () => {} }
    : usePreference(kind)
  // Going back discards unsaved changes, unless the user has tried to save them and the connection failed.
  onBack(() => {
    if (!isUnanswered('POST app/user/setPostPreference'))
      discard()
    return false
  })

  async function saveAndBack() {
    if (!chosen.value.length && emptyMessages[kind])
      return message(emptyMessages[kind])
    await save()
    if (stack.length > 1)
      return goBack()
    // If the page was opened by its URL, it continues with the form that it belongs to.
    const formPath = { jobSet: '/pages/recruitment/jobSet', jobInfo: '/pages/user/jobInfo' }[from]
    await (formPath ? replacePage(formPath) : replacePage('/pages/onlinecv/basic/jobGoals', { cvId, from: 'edit' }))
  }

  async function writeIntoResume(field: 'nowCityName' | 'targetCityName' | 'expectIndustry' | 'expectJob', value: string) {
    await http.post('app/cv/updateCvBasicInfoByResumeId', { resumeId: cvId, [field]: value })
    await goBack(value)
  }

  return { from, forResume, english: cvLang === '1', isKnown, chosen, saveAndBack, writeIntoResume }
}
