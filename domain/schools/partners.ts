import type { FormField } from '../forms'
import type { Stored } from '../records'

/** An application for a partnership by an employee of a school. */
export interface PartnerApplication {
  name: string
  school: string
  department: string
  /** A key of `departments`, '' before one is chosen. */
  departmentNature: number | ''
  departmentNatureDesc: string
  post: string
  workNumber: string
  phone: string
  email: string
  useNum: string
  city: string
  /** The path of a picture that proves where the applicant works. */
  certificate: string
}

/** Values of a partner's `status`. */
export const partnerStates = { notAccepted: 0, accepted: 1 } as const

/** A school employee who has applied for a partnership, or has one. */
export interface SchoolPartner extends Stored, PartnerApplication {
  userId: number
  /** The path of the partner's signature; '' if the agreement isn't signed, was refused or has ended. */
  signUrl: string
  /** The day of the last signature. */
  gmtSign?: string
  status: typeof partnerStates[keyof typeof partnerStates]
  /** The reason of the latest refusal. */
  reason: string
  /** The path of the signed agreement. */
  contractUrl: string
  /** The ids of the resume link and the gift that the partner can share; 0 before the application is accepted. */
  shareLinkId: number
  memberId: number
}

/** Kinds of departments, by the stored number. */
const departments: Record<number, string> = { 1: '校级部门', 2: '院级部门', 0: '其他' }
/** Adds the kind of department as a text for the form. */
export const withDepartment = <Application extends Pick<PartnerApplication, 'departmentNature'>>(application: Application) =>
  ({
    ...application,
    departmentNatureText: application.departmentNature === '' ? '' : departments[application.departmentNature] ?? '',
  })
export const departmentIn = (text: string) =>
  [1, 2, 0].find(nature => departments[nature] === text) ?? ''

const searchPage = (moduleItem: string) => ({ page: `/pages/school-tutor/searchInput?moduleItem=${moduleItem}` })

export const partnerFields: FormField[] = [
  { field: 'name', label: '姓名' },
  { field: 'school', label: '学校', as: searchPage('schoolName') },
  { field: 'city', label: '所在城市', as: searchPage('city') },
  { field: 'department', label: '部门' },
  { field: 'departmentNatureText', label: '部门性质', as: 'choice', options: ['校级部门', '院级部门', '其他'] },
  { field: 'departmentNatureDesc', label: '部门说明', hint: '请说明部门的性质', when: ({ departmentNatureText }) => departmentNatureText === '其他' },
  { field: 'post', label: '职务' },
  { field: 'workNumber', label: '工号' },
  { field: 'phone', label: '手机号', as: 'tel', maxLength: 11 },
  { field: 'email', label: '邮箱', as: 'email' },
  { field: 'useNum', label: '使用人数', as: 'number', hint: '大约有多少学生会用', maxLength: 6 },
  { field: 'certificate', label: '工作证明', as: 'own', missing: '请上传工作证明' },
]
