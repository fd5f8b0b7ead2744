import type { Resume } from '@domain/records'
import type { AdviceRow } from '@domain/resumes/advice'
import { reactive } from 'vue'
import { http } from '@/common/service'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openSection } from './editedEntry'

/** What the server's rules say about a resume: score, advice by section, and how many others it is ahead of. */
export function useAiCheck(resumeId: string | number) {
  const result = reactive({
    /** The score, 0 to 100; unknown until the first answer. */
    fraction: undefined as number | undefined,
    adviceNum: undefined as number | undefined,
    list: [] as AdviceRow[],
    /** Share of the other users that it is ahead of. Fewer than a hundred tell nothing. */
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

/** Opens what an advice is about, with the advice on top of the page. */
export function openAdvice(resume: Resume, { module, row, checkAdviceList }: AdviceRow, index: number) {
  const advice = checkAdviceList[index]
  const wanted = row ?? resume.sort.find(({ resumeModule }) => resumeModule === advice.section)
  // Aim and strengths stand in the account: the resume's own page leads to them.
  if (resume.ifOnline && (!wanted || wanted.resumeModule === 'personal'))
    return openPage('/pages/onlinecv/onlineCv', { cvId: resume.id })
  storage.set('index', index)
  // What a section has to improve beside its entries is its title, which is changed in the list of sections.
  const isTitle = row && !advice.itemId
  if (wanted && !isTitle)
    return openSection(resume, { ...wanted, checkAdviceList }, advice)
  storage.set('currentModule', { checkAdviceList } as any)
  return module === 'basic'
    ? openPage('/pages/packageA/basic/editorBasicInfo', { resumeId: resume.id, cvLang: resume.lang, from: 1 })
    : openPage(resume.ifOnline ? '/pages/onlinecv/moduleList' : '/pages/cv/moduleList', { resumeId: resume.id, from: 1 })
}
