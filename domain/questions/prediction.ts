import type { Resume } from '../records'
import { withoutBorrowed } from '../resumes/borrowed'
import { shownEntries } from '../resumes/sectionSummary'
import { shownResume } from '../resumes/shownResume'

/** The price of a set of questions, in AI points. */
export const predictionPrice = 5
/** How many job descriptions are free for each user. Further ones cost one AI point each. */
export const freeDescriptions = 5

export const interviewTypes = [{ id: 1, name: '求职面试' }, { id: 2, name: '升学面试' }] as const
/** Kinds of admission interviews. */
export const schoolLevels = ['小升初', '初升高', '大学自主招生', '研究生面试'] as const
/** Notes on admission interviews that schools have abolished or replaced. */
export const schoolLevelNotes: Partial<Record<string, string>> = {
  小升初: '小学升初中免试入学，学校不能用面试挑学生。这里只练说话。',
  大学自主招生: '现为强基计划、综合评价',
}

/** Returns an error if a resume contains only the template's sample texts, so that no questions can be predicted. */
export function predictionError(resume: Resume) {
  const ownContent = withoutBorrowed(shownResume(resume))
  return ownContent.sort.some(row => shownEntries(ownContent, row).length)
    ? ''
    : '这份简历里还没有你自己的内容，出不了针对你的题。先写上自己的经历，这次没有收费'
}
