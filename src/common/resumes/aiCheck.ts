import type { Resume } from '@domain/records'
import type { AdviceRow } from '@domain/resumes/advice'
import { reactive } from 'vue'
import { http } from '@/common/service'
import { openPage } from '@/platform/pages'
import { keepPerTab, storage } from '@/platform/storage'
import { openSection } from './openSection'

declare module '@/platform/storage' {
  interface Keys {
    /** The suggestion that the user has opened last. The editor that it leads to shows its text. */
    advice: string
  }
}
keepPerTab('advice')

/** Runs the resume check on the server, and keeps its result: the score and suggestions for each section. */
export function useAiCheck(resumeId: string | number) {
  const result = reactive({
    /** The score, 0 to 100. Undefined until the first response. */
    fraction: undefined as number | undefined,
    adviceNum: undefined as number | undefined,
    list: [] as AdviceRow[],
    /** The percentage of other users with a lower score, if there are at least a hundred. */
    scorePercent: undefined as number | undefined,
    async check() {
      const { list, adviceNum, fraction, cvScorePersonNum: { allPersonNum, nowPersonNum } }
        = await http.get('app/resume/cvaicheckadvicemodule/queryCheckAdviceByModule/:id', { id: resumeId })
      Object.assign(result, {
        list,
        adviceNum,
        fraction: 100 - fraction,
        scorePercent: allPersonNum < 100 ? undefined : Math.floor((nowPersonNum / allPersonNum) * 1000) / 10,
      })
    },
  })
  return result
}

/** Opens the editor for a suggestion, which is then shown at the top of that page. */
export function openAdvice(resume: Resume, { module, row, checkAdviceList }: AdviceRow, index: number) {
  const advice = checkAdviceList[index]
  const section = row ?? resume.sort.find(({ resumeModule }) => resumeModule === advice.section)
  // Job preferences and strengths are stored in the account. The online resume's page links to their editors.
  if (resume.ifOnline && (!section || section.resumeModule === 'personal'))
    return openPage('/pages/onlinecv/onlineCv', { cvId: resume.id })
  storage.set('advice', advice.advice)
  // A suggestion for a section without an entry is about its title, which is edited in the list of sections.
  const isTitle = row && !advice.itemId
  if (section && !isTitle)
    return openSection(resume, section, advice)
  return module === 'basic'
    ? openPage('/pages/packageA/basic/editorBasicInfo', { resumeId: resume.id, cvLang: resume.lang, from: 1 })
    : openPage(resume.ifOnline ? '/pages/onlinecv/moduleList' : '/pages/cv/moduleList', { resumeId: resume.id, from: 1 })
}
