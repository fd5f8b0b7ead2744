import type { FormField } from '../forms'
import type { Flag, Stored } from '../records'

/** 黎 is 黎老师, and so is 黎老师. */
export const asTeacher = (name: string) => `${name.replace(/老师$/, '')}老师`

/** What a teacher's link can ask of those who hand in their resume. */
export const linkFieldNames = [
  'name',
  'phone',
  'email',
  'schoolName',
  'studentId',
  'className',
  'startYear',
  'profession',
  'industryTarget',
  'jobTarget',
  'jobAddress',
  'customInfo',
] as const
export type LinkField = typeof linkFieldNames[number]

/** A link by which a teacher collects resumes. For each field it says whether it is asked. */
export interface ShareLink extends Stored, Record<LinkField, Flag> {
  title: string
  description: string
  /** Homework is for students of the school, and of these classes where some are named. */
  ifHomework: Flag
  classNames: string[]
  schoolId: number
  school: string
  /** The teacher, their account where they have one, and the mailbox that the resumes go to. */
  userName: string
  userId: number
  mailbox: string
  /** What the link calls its own field. */
  customTitle: string
}

/** A resume as it was handed in. */
export interface HandedIn extends Stored, Record<LinkField, string> {
  shareLinkId: number
  userId: number
  cvId: number
  url: string
}

/** Of homework these become names of folders. */
const inFolders = (label: string) => ({
  label,
  hint: `请填写${label}`,
  fault: (value: string) => /[\\/,]/.test(value) && `${label}不要包含"/,"等字符`,
})

const fields = (customTitle: string): Record<LinkField, Omit<FormField, 'field'>> => ({
  name: { label: '姓名', hint: '请填写姓名' },
  phone: { label: '电话', as: 'phone', optional: true },
  email: { label: '邮箱', as: 'email', optional: true },
  schoolName: { label: '学校', optional: true },
  studentId: { label: '学号', optional: true },
  className: { label: '班级', optional: true },
  startYear: { label: '入学年份', as: 'number', most: 4, optional: true },
  profession: inFolders('专业'),
  industryTarget: inFolders('目标行业'),
  jobTarget: inFolders('目标岗位'),
  jobAddress: inFolders('期望工作地'),
  // Its name may be long.
  customInfo: { ...inFolders(customTitle), hint: '请填写', missing: `请填写${customTitle}` },
})

/** The form behind a link. Beside the name only homework insists on answers. */
export function askedBy(link: Pick<ShareLink, LinkField | 'customTitle' | 'ifHomework'>): FormField[] {
  const all = fields(link.customTitle)
  return linkFieldNames
    .filter(field => field === 'name' || link[field])
    .map((field) => {
      const isFree = all[field].optional || (!link.ifHomework && field !== 'name')
      return {
        field,
        ...all[field],
        ...(!link.ifHomework && { fault: undefined }),
        ...(isFree && { optional: true, hint: '选填' }),
      }
    })
}
