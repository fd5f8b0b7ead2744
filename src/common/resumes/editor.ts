import { session } from '../session'
import { lastSeen } from './editSession'

/** The page on which a resume of the user's is changed. */
export const editorOf = (id: number | string = '') =>
  lastSeen(id).resume?.ifOnline || Number(id) === session.user?.onlineCvId ? 'pages/onlinecv/onlineCv' : 'pages/cv/home'
