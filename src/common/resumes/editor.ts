import { session } from '../session'

/** The page on which a resume of the user's is changed. */
export const editorOf = (id: number) =>
  id === session.user?.onlineCvId ? '/pages/onlinecv/onlineCv' : '/pages/cv/home'
