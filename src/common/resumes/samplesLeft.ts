import { API_GET_CV_INFO } from '@/common/config'
import { http } from '@/common/service'
import { session } from '@/common/session'
import { ask } from '@/platform/dialogs'
import { openPage, returnTo } from '@/platform/pages'
import { stack } from '@/platform/stack'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The resumes whose owner has been told that they hold a sample's texts. */
    toldOfSamples: number[]
  }
}

const home = 'pages/cv/home'

/**
 * Before a resume leaves the app, its owner hears which of its texts are still a sample's, or not finished: once for
 * each resume.
 * Answers whether it may leave; otherwise the resume has been opened to be mended. `reader` is whom it goes to.
 */
export async function mayLeave(resumeId: number | string, reader = '招聘方') {
  const id = Number(resumeId)
  const told = storage.get('toldOfSamples') || []
  // The online resume has none of them.
  if (told.includes(id) || id === session.user?.onlineCvId)
    return true
  // It reads rich text, which the lists of resumes do without.
  const [{ resume }, { borrowedNames, unansweredNames }] = await Promise.all([http.get(API_GET_CV_INFO, { id }), import('@domain/resumes/borrowed')])
  const examples = borrowedNames(resume)
  const names = examples.length ? examples : unansweredNames(resume)
  if (!names.length)
    return true
  const some = names.slice(0, 3).map(name => `“${name}”`).join('、') + (names.length > 3 ? `等${names.length}处` : '')
  const [title, text] = examples.length
    ? ['简历里有示例内容', `${some}还是示例，${reader}会当成你的经历`]
    : ['简历还没写完', `${some}的括号里还没有补充`]
  const mending = await ask(text, { title, yes: '去修改', no: '仍要发出' })
  if (mending === undefined)
    return false
  storage.set('toldOfSamples', [...told, id])
  // Whoever comes from the resume goes back to it; anyone else finds what they were about to send below it.
  if (mending)
    void (stack.some(({ route }) => route.path === home) ? returnTo(home) : openPage(home, { cvId: id }))
  return !mending
}
