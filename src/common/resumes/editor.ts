import { session } from '../session'
import { lastSeen } from './editSession'

/** The page on which the user edits a resume: the online resume has its own. */
export const editorOf = (id: number | string = '') =>
  lastSeen(id).resume?.ifOnline || Number(id) === session.user?.onlineCvId ? 'pages/onlinecv/onlineCv' : 'pages/cv/home'
