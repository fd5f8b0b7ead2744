import type { CvBasic, Resume } from '../records'
import { newResume } from './newResume'

type NamedResume = Pick<Resume, 'resumeName' | 'lang'> & Partial<Pick<Resume, 'ifOnline'>>

const genericNames = [
  /^(?:我的|个人|求职|在线|最新|新)*简历(?:移动端|副本|模板|中文|英文|最新|最终|修改|[版\d\s()（）._\-])*$/,
  /^(?:my[ _-]?)?(?:resume|cv)[\d\s()._-]*$/i,
]
/** Whether a name only says that the file is a resume. Employers receive many files called 简历.pdf. */
export const isGenericName = (name: string) => genericNames.some(words => words.test(name))

/**
 * Matches the names of new documents, such as 新建文档. Imported resumes may have such a name, as they keep the name of
 * their file.
 */
const newFileNames = /^(?:(?:新建|new ).*(?:文档|文稿|document)|文字文稿|文档|无标题|doc(?:ument)?|untitled)?[\s\d()（）._-]*$/i

/** Added to the name of a resume that a tutor has revised, so that the user can tell it from the original. */
export const tutorNote = '（导师修改）'
export const tutorNoteIn = ({ resumeName }: Pick<NamedResume, 'resumeName'>) => resumeName.includes(tutorNote) ? tutorNote : ''

/**
 * The name under which others get a resume. A resume without a name of its own, such as the online resume, is named
 * after the user. The name never says that a tutor has revised the resume.
 */
export function resumeTitle({ resumeName, lang, ifOnline }: NamedResume, { name }: Pick<CvBasic, 'name'>) {
  const title = resumeName.replaceAll(tutorNote, '')
  if (!name || !(ifOnline || title === newResume.resumeName || isGenericName(title) || newFileNames.test(title)))
    return title
  return lang ? `Resume of ${name}` : `${name}的简历`
}

/** The name of a resume in its owner's lists. */
export const listedName = ({ resumeName, ifOnline }: Pick<Resume, 'resumeName' | 'ifOnline'>) =>
  ifOnline ? '在线简历' : resumeName

/** Makes a valid file name of a text. Also replaces halves of surrogate pairs, which can't be encoded in URLs. */
export function fileName(text: string) {
  // eslint-disable-next-line no-control-regex
  return text.slice(0, 120).replace(/[\\/:*?"<>|\u0000-\u001F\p{Surrogate}]/gu, '_').replace(/^\.+/, '').trim() || '未命名'
}

/** The file name of a resume, such as "林晓的简历.pdf". */
export const resumeFileName = ({ resume, basic }: { resume: NamedResume, basic: Pick<CvBasic, 'name'> }, extension: string) =>
  `${fileName(resumeTitle(resume, basic))}.${extension}`
