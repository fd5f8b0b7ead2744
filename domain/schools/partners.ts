import type { FormField } from '../forms'
import type { Stored } from '../records'

/** What somebody of a school tells to work with us, and what has become of it. */
export interface PartnerWish {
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
  /** The path of a picture that shows where they work. */
  certificate: string
}
export interface SchoolPartner extends Stored, PartnerWish {
  userId: number
  /** The path of the signature; '' until the agreement is signed, and again after a refusal or its end. */
  signUrl: string
  /** The day of the last signature. */
  gmtSign?: string
  /** 0 under way, 1 accepted. */
  status: 0 | 1
  /** Why it was refused the last time. */
  reason: string
  /** The signed agreement. */
  contractUrl: string
  /** What they share, once they are accepted. */
  shareLinkId: number
  memberId: number
}

/** Kinds of department by the number that is stored. */
const departments: Record<number, string> = { 1: '校级部门', 2: '院级部门', 0: '其他' }
/** With the kind in words, as the form shows it. */
export const withDepartment = <Wish extends Pick<PartnerWish, 'departmentNature'>>(wish: Wish) =>
  ({ ...wish, departmentNatureText: wish.departmentNature === '' ? '' : departments[wish.departmentNature] ?? '' })
export const departmentIn = (text: string) =>
  [1, 2, 0].find(nature => departments[nature] === text) ?? ''

const place = (moduleItem: string) => ({ page: `/pages/school-tutor/searchInput?moduleItem=${moduleItem}` })

export const partnerFields: FormField[] = [
  { field: 'name', label: '姓名' },
  { field: 'school', label: '学校', as: place('schoolName') },
  { field: 'city', label: '所在城市', as: place('city') },
  { field: 'department', label: '部门' },
  { field: 'departmentNatureText', label: '部门性质', as: 'choice', options: ['校级部门', '院级部门', '其他'] },
  { field: 'departmentNatureDesc', label: '部门说明', hint: '请说明部门的性质', when: ({ departmentNatureText }) => departmentNatureText === '其他' },
  { field: 'post', label: '职务' },
  { field: 'workNumber', label: '工号' },
  { field: 'phone', label: '手机号', as: 'tel', most: 11 },
  { field: 'email', label: '邮箱', as: 'email' },
  { field: 'useNum', label: '使用人数', as: 'number', hint: '大约有多少学生会用', most: 6 },
  { field: 'certificate', label: '工作证明', as: 'own', missing: '请上传工作证明' },
]
