import { session } from '@/common/session'

/** Says what a translation includes. Whole sentences need a language model. */
export const translationText = () =>
  session.ifTransText
    ? '标题、职位和经历描述一键译好，投递前请核对一遍。'
    : '标题、专业、职位和多数大学一键译好，经历描述请自己改写。'
