import type { FormField } from '../forms'
import { terms } from '../agreements'

/**
 * Values of `state` in an ambassador's application. `none`: the user never applied, or the user's term as ambassador is
 * over.
 */
export const ambassadorStates = { none: -1, submitted: 0, refused: 1, accepted: 2 } as const

/** Careers that ambassadors can be trained for. The stored number is the index plus 1. */
export const directions = ['产品运营岗位', '市场营销岗']

export const termMonths = terms.termMonths
export const certificateName = '优秀校园大使证书'
/** How many days before the end of a term ambassadors can order their certificate. */
export const certificateDays = 30

/** The questions of the application form, in its order. */
const questions = ['最近一次帮同学的忙，是什么事？', '给你一间教室和四十分钟，你想讲什么？', '我们的应用哪里最不好用？请别客气。', '每周大约能空出几个小时？考试月呢？']

export const ambassadorFields: FormField[] = [
  { field: 'name', label: '姓名', missing: '请填写姓名' },
  { field: 'school', label: '学校', missing: '请填写学校', maxLength: 100 },
  { field: 'wechatId', label: '微信号', missing: '请填写微信号' },
  { field: 'direction', label: '岗位培养方向', as: 'choice', options: directions },
  { field: 'resumeId', label: '在线简历', as: 'own', missing: '请选择一份在线简历', fault: id => !id && '请选择一份在线简历' },
  ...['question1', 'question2', 'advice', 'question3'].map((field, index): FormField =>
    ({ field, label: questions[index], as: 'long', hint: '说说你的想法', missing: `请回答问题${index + 1}`, maxLength: 500 })),
]

/** Shortens amounts above 1000, such as "1.23k". In the ranking, exactly 1000 is also shortened, to "1k". */
export const shortAmount = (amount: number, isRanked = false) => amount > 1000 || (isRanked && amount === 1000)
  ? `${String(amount / 1000).replace(/(\.\d\d)\d+/, '$1')}k`
  : String(amount)
