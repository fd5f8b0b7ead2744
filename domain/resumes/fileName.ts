import type { CvBasic, Resume } from '../records'
import { newResume } from './newResume'

type Named = Pick<Resume, 'resumeName' | 'lang'> & Partial<Pick<Resume, 'ifOnline'>>

const ofNobody = [
  /^(?:我的|个人|求职|在线|最新|新)*简历(?:移动端|副本|模板|中文|英文|最新|最终|修改|[版\d\s()（）._\-])*$/,
  /^(?:my[ _-]?)?(?:resume|cv)[\d\s()._-]*$/i,
]
/** Whether a name says only that it is a resume: employers get many that are called 简历.pdf. */
export const isOfNobody = (name: string) => ofNobody.some(words => words.test(name))

/** A resume that was read from a file is called like that, also where nobody has named it. */
const ofNewFile = /^(?:(?:新建|new ).*(?:文档|文稿|document)|文字文稿|文档|无标题|doc(?:ument)?|untitled)?[\s\d()（）._-]*$/i

/** Tells what a tutor has handed over from what it was made of, in the list of its owner. */
export const byTutor = '（导师修改）'
export const noteOf = ({ resumeName }: Pick<Named, 'resumeName'>) => resumeName.includes(byTutor) ? byTutor : ''

/**
 * What a resume is called outside the app. One that its owner never named, as the online one, goes by them: no employer
 * gets "未命名的简历", or reads that somebody has helped.
 */
export function titleOf({ resumeName, lang, ifOnline }: Named, { name }: Pick<CvBasic, 'name'>) {
  const title = resumeName.replaceAll(byTutor, '')
  if (!name || !(ifOnline || title === newResume.resumeName || isOfNobody(title) || ofNewFile.test(title)))
    return title
  return lang ? `Resume of ${name}` : `${name}的简历`
}

/** What a resume is called among its owner's: there is one online resume, which has no name of its own. */
export const listedName = ({ resumeName, ifOnline }: Pick<Resume, 'resumeName' | 'ifOnline'>) =>
  ifOnline ? '在线简历' : resumeName

/** The text without what a file name may not hold, halves of characters included. */
export function fileName(text: string) {
  // eslint-disable-next-line no-control-regex
  return text.slice(0, 120).replace(/[\\/:*?"<>|\u0000-\u001F\p{Surrogate}]/gu, '_').replace(/^\.+/, '').trim() || '未命名'
}

/** A resume as a file: "林晓的简历.pdf". */
export const resumeFile = ({ resume, basic }: { resume: Named, basic: Pick<CvBasic, 'name'> }, ending: string) =>
  `${fileName(titleOf(resume, basic))}.${ending}`
