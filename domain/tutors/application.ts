import type { FormField } from '../forms'

/** What somebody tells who wants to teach. */
export const tutorApplication = [
  { field: 'tutorName', label: '真实姓名', hint: '请与身份证保持一致', missing: '请输入真实姓名' },
  { field: 'tutorNameEn', label: '昵称', hint: '学员看到的名字，也可以是英文名', missing: '请输入英文名或昵称' },
  { field: 'phoneNumber', label: '手机号', as: 'tel', hint: '用来接收排课信息', missing: '请输入手机号' },
  { field: 'company', label: '公司名称', hint: '选填，能代表授课方向的公司', optional: true },
  { field: 'position', label: '岗位名称', hint: '选填，现在或曾经的岗位', optional: true },
  { field: 'job', label: '一句话描述', hint: '选填，你擅长的领域', optional: true },
] as const satisfies readonly FormField[]
