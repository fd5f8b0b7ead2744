import { resumeTree } from '@domain/resumes/paper/tree'
import { ask } from '@/platform/dialogs'
import { returnTo } from '@/platform/pages'
import { lastSeen, loadBasic, loadResume } from './editSession'

/**
 * Before a resume is printed, its owner hears which characters would come out as empty boxes: a phone may show what
 * paper can't. Answers whether it shall be printed all the same.
 */
export async function mayBePrinted(id: number | string) {
  const seen = lastSeen(id)
  const [resume, basic] = await Promise.all([seen.resume ?? loadResume(id), seen.basic ?? loadBasic(id)])
  const tree = resume && resumeTree(resume, basic ?? null, { mode: 'print' })
  if (!tree)
    return true
  const { unprintable } = await import('@domain/resumes/paper/printable')
  const missing = unprintable(JSON.stringify([tree.header, tree.sections, tree.motto]))
  if (!missing.length)
    return true
  const mending = await ask(`“${missing.slice(0, 8).join('')}”在PDF和图片里会变成方框，请改用其他文字`, { yes: '去修改', no: '仍要导出' })
  if (mending)
    await returnTo('pages/cv/home', { cvId: id })
  return mending === false
}
