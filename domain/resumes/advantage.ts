import type { Resume } from '../records'
import { ownResume } from './borrowed'

/**
 * What speaks for somebody stands in the summary of their online resume, or else in their account. Some tell more in
 * both, and employers read them one below the other: neither is ever made of the other, so that whoever corrects a
 * sentence has corrected what employers read.
 */

/** The summary that a resume shows, as one text. */
export const summaryOf = ({ sort, info: [{ personal = [] }] }: Pick<Resume, 'info' | 'sort'>) =>
  sort.some(({ resumeModule, isShow }) => resumeModule === 'personal' && isShow)
    ? personal.filter(({ isShow }) => isShow).map(({ description = '' }) => description).join('')
    : ''

/** The same without what is still a sample's. */
export const ownSummary = (resume: Pick<Resume, 'info' | 'sort'>) => summaryOf(ownResume(resume))
