/*
 * Sets the length limits of community profiles and checks a profile against them. Lengths come
 * first, then the formats of the phone number and the mail address, and the caller gets a single
 * message that can be shown as it is.
 */
import type { Contacts, UserHomepage } from '../records'
import { characterCount } from '../excerpts'
import { isEmail, isMobile } from '../validators'
import { educationNames } from './profileText'

/** The levels of education in community profiles. */
export const profileEducations: Record<string, string> = { ...educationNames, 7: '交换生', 8: '本科第二学位', 9: '研究生第二学位' }

/** The maximum length of each field. */
export const profileLimits = {
  name: 15,
  introduction: 25,
  nowCityName: 20,
  nowCompany: 40,
  nowJob: 30,
  schoolName: 40,
  tel: 20,
  email: 254,
  wechat: 30,
} as const

/**
 * Keyed by `profileLimits`, so a new limit without a name here fails the type check.
 */
const fieldNames: Record<keyof typeof profileLimits, string> = {
  name: '昵称',
  introduction: '简介',
  nowCityName: '居住地',
  nowCompany: '公司',
  nowJob: '职位',
  schoolName: '学校',
  tel: '手机号',
  email: '邮箱',
  wechat: '微信号',
}

/** Returns the first error in a community profile, or undefined. */
export function profileFault(profile: Partial<UserHomepage & Contacts>) {
  const fields = Object.keys(profileLimits) as (keyof typeof profileLimits)[]
  // The order of `profileLimits` decides which of several long fields is reported.
  const long = fields.find(field => characterCount(profile[field] ?? '') > profileLimits[field])
  if (long)
    return `${fieldNames[long]}最多${profileLimits[long]}个字`
  // An empty phone number or mail address passes, because both are optional.
  if (profile.tel && !isMobile(profile.tel))
    return '请输入正确的手机号'
  if (profile.email && !isEmail(profile.email))
    return '请输入正确的邮箱地址'
}
