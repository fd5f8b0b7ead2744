/*
 * Describes two tutor forms as data and turns tutor records into form values and share texts. The
 * list `tutorProfile` also determines the keys of `TutorProfileForm` and the fields that
 * `profileForm` copies, so a new entry there extends all three. `profileForm` joins the lists
 * `fileName` and `cities` with spaces, and turns a `workYear` of 0 into an empty text. It copies
 * the other fields as they are, and its cast hides from the compiler whether they are strings.
 */
import type { FormField } from '../forms'
import type { TutorDetails, TutorInfo } from '../records'
import { normalizePhoneNumber, phoneNumberError } from '../validators'
import { tutorIndustries } from './services'

/** The form to apply as a tutor. */
export const tutorApplication = [
  { field: 'tutorName', label: '真实姓名', hint: '请与身份证保持一致', missing: '请输入真实姓名' },
  { field: 'tutorNameEn', label: '英文名或昵称', hint: '该信息将展示给听课学生', missing: '请输入英文名或昵称' },
  {
    field: 'phoneNumber',
    label: '手机号',
    as: 'phone',
    hint: '该信息将用于接受排课信息',
    missing: '请输入手机号',
    // Checks the normalized number but doesn't change what was typed: "+86 139-0013-8123" is
    // checked as 13900138123 and passes, which gives false instead of a message. Foreign numbers
    // keep their + and need at least seven more characters after the first digit.
    fault: (phone: string) => phoneNumberError(normalizePhoneNumber(phone)),
  },
  { field: 'company', label: '公司名称', hint: '能够代表授课方向的最新的公司名称', optional: true },
  { field: 'position', label: '岗位名称', hint: '当前或能够代表授课方向的任职岗位', optional: true },
  { field: 'job', label: '一句话描述', hint: '用一句话介绍个人所擅长的知识领域', optional: true },
] as const satisfies readonly FormField[]

/** The form for a tutor's public profile. */
export const tutorProfile = [
  { field: 'tutorNameEn', label: '昵称', hint: '学员看到的名字', missing: '请输入昵称' },
  { field: 'job', label: '一句话介绍', hint: '如：快消品牌经理', missing: '请输入一句话介绍' },
  { field: 'slogan', label: '想说的话', hint: '选填，一句心里话', optional: true, maxLength: 30 },
  { field: 'fileName', label: '擅长', hint: '如：群面 管培生', missing: '请输入擅长的事', maxLength: 50 },
  { field: 'industry', label: '行业', as: 'choice', options: tutorIndustries.map(({ name }) => name) },
  { field: 'company', label: '公司', hint: '选填', optional: true },
  { field: 'position', label: '岗位', hint: '选填', optional: true },
  { field: 'workYear', label: '工作几年', as: 'number', maxLength: 2 },
  { field: 'education', label: '学历', as: 'choice', options: ['大专', '本科', '硕士', '博士', '其他'] },
  { field: 'cities', label: '所在城市', hint: '用空格隔开', missing: '请输入所在城市' },
  { field: 'introduction', label: '介绍', as: 'long', maxLength: 800, missing: '请输入介绍', hint: '你做过什么，适合帮谁，不做什么' },
] as const satisfies readonly FormField[]

/**
 * The keys are the literal field names, which `as const` preserves in the list. Without it they
 * would widen to any string.
 */
export type TutorProfileForm = Record<typeof tutorProfile[number]['field'], string>

/** Converts a tutor's data to the values of the profile form. */
export const profileForm = ({ fileName, cities, workYear, ...tutor }: TutorInfo) => ({
  ...Object.fromEntries(tutorProfile.map(({ field }) => [field, tutor[field as keyof typeof tutor]])),
  fileName: fileName?.join(' ') ?? '',
  cities: cities?.join(' ') ?? '',
  workYear: String(workYear || ''),
}) as TutorProfileForm

/** Title and text of a shared link to a tutor. */
export const tutorShareText = ({ tutorNameEn, job }: Pick<TutorInfo, 'tutorNameEn' | 'job'>) =>
  ({ title: '给你推荐一位超赞的职业辅导老师', text: [tutorNameEn, job].filter(Boolean).join('-') })

/** Title and text of a link that older pages share, with the tutor's figures. */
export const shareTextWithFigures = (tutor: TutorDetails) => ({
  title: tutorShareText(tutor).text,
  text: `服务:${tutor.serviceNum} | 好评率:${tutor.praise}% | 擅长领域:${tutor.fileName.join('，')}`,
})
