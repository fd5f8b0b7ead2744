import type { Resume } from '../records'
import { withoutBorrowed } from './borrowed'

/**
 * Users describe their strengths (个人优势) in the summary of their online resume, in their account, or in both.
 * Employers see both texts. Never copy one to the other, or employers would still see the old sentence after an edit.
 */

/** The text of a resume's summary section, or '' if the section is hidden. */
export const summaryText = ({ sort, info: [{ personal = [] }] }: Pick<Resume, 'info' | 'sort'>) =>
  sort.some(({ resumeModule, isShow }) => resumeModule === 'personal' && isShow)
    ? personal.filter(({ isShow }) => isShow).map(({ description = '' }) => description).join('')
    : ''

/** The text of a resume's summary section, without content from a sample. */
export const ownSummary = (resume: Pick<Resume, 'info' | 'sort'>) => summaryText(withoutBorrowed(resume))
