import { session } from '../session'
import { cachedResume } from './resumeCache'

/** The page on which the user edits a resume: the online resume has its own. */
export const editorOf = (id: number | string = '') =>
  cachedResume(id).resume?.ifOnline || Number(id) === session.user?.onlineCvId ? 'pages/onlinecv/onlineCv' : 'pages/cv/home'
