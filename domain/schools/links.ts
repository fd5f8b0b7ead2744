import type { FormField } from '../forms'
import type { Flag, Stored } from '../records'

/** Adds 老师 (teacher) to a name, unless the name already ends with 老师. */
export const asTeacher = (name: string) => `${name.replace(/老师$/, '')}老师`

/** The fields that teachers can include in the form with which they collect resumes. */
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

/** A link by which a teacher collects resumes. Each `LinkField` is 1 if the form contains this field. */
export interface ShareLink extends Stored, Record<LinkField, Flag> {
  title: string
  description: string
  /**
   * 1: the resumes are homework. Only students of the school can submit them, and only those in `classNames` unless it
   * is empty.
   */
  ifHomework: Flag
  classNames: string[]
  schoolId: number
  school: string
  /** The teacher's name and account (0 for none), and the mail address that receives the resumes. */
  userName: string
  userId: number
  mailbox: string
  /** The label of `customInfo`. */
  customTitle: string
}

/** A submitted resume. */
export interface SubmittedResume extends Stored, Record<LinkField, string> {
  shareLinkId: number
  userId: number
  cvId: number
  url: string
}

/** For homework, the values of these fields become names of folders. */
const folderField = (label: string) => ({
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
  startYear: { label: '入学年份', as: 'number', maxLength: 4, optional: true },
  profession: folderField('专业'),
  industryTarget: folderField('目标行业'),
  jobTarget: folderField('目标岗位'),
  jobAddress: folderField('期望工作地'),
  // The title may be too long to repeat it as a hint.
  customInfo: { ...folderField(customTitle), hint: '请填写', missing: `请填写${customTitle}` },
})

/**
 * The form that students fill in to submit a resume. The name is always required, and the other fields only for
 * homework.
 */
export function linkFormFields(link: Pick<ShareLink, LinkField | 'customTitle' | 'ifHomework'>): FormField[] {
  const formFields = fields(link.customTitle)
  return linkFieldNames
    .filter(field => field === 'name' || link[field])
    .map((field) => {
      const isOptional = formFields[field].optional || (!link.ifHomework && field !== 'name')
      return {
        field,
        ...formFields[field],
        ...(!link.ifHomework && { fault: undefined }),
        ...(isOptional && { optional: true, hint: '选填' }),
      }
    })
}
