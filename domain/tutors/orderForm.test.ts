/*
 * Checks which message a buyer sees first when an order lacks something. Each table row pairs
 * chosen services with customer details and the expected text, where an empty text means the order
 * is complete. Because the checks stop at the first fault, a row also pins their order: everything
 * checked before the expected message must already be filled in.
 */
import { expect, it } from 'vitest'
import { noChoice, noCustomer, orderFault, standardFault, tutorQuestionFault } from './orderForm'
import { standardOffers } from './services'

/**
 * Destructuring goes by position, so these names depend on the order of standardOffers.
 */
const [chinese, english, career] = standardOffers.map(offer => ({ ...noChoice, offer: { ...offer, tutorId: 1 } }))
const letter = { ...chinese, offer: { ...chinese.offer, serviceFixedId: 5 } }
const counselling = { ...career, offer: { ...career.offer, serviceFixedId: 7 } }
/**
 * With serviceFrom 1 the job isn't required, so contact details alone suffice.
 */
const ownTopic = { ...career, offer: { ...career.offer, serviceFixedId: 0, serviceFrom: 1 as const } }
const ownRevision = { ...chinese, offer: { ...chinese.offer, serviceFixedId: 0, serviceFrom: 1 as const } }
const contact = { ...noCustomer, userName: '林小满', userPhone: '13800000001', userWechat: 'xiaoman' }
const whole = { ...contact, targetIndustry: '互联网', targetPosition: '运营', workYear: 1 }

// A phone row that expects the industry message shows that the number was accepted, since that
// check comes later.
it.each([
  [[], {}, '请选择您需要的服务'],
  [[chinese], noCustomer, '请填写姓名方便导师联系'],
  [[chinese], { ...contact, userName: '   ' }, '姓名不能为空格，请填写姓名方便导师联系'],
  [[chinese], { ...contact, userPhone: '15400000001' }, '请输入正确的手机号'],
  [[chinese], { ...contact, userPhone: '1380000000' }, '请输入正确的手机号'],
  [[chinese], { ...contact, userPhone: '16600000001' }, '请填写目标求职行业'],
  [[chinese], { ...contact, userPhone: '16700000001' }, '请填写目标求职行业'],
  [[chinese], { ...whole, workYear: 0 }, '请选择工作年限'],
  [[english, chinese], whole, '请选择一份英文简历'],
  [[letter], whole, '请选择一份个人简历'],
  // The resume of the revision also serves for the letter.
  [[letter, { ...chinese, userSubmitCvId: 4 }], whole, ''],
  [[career], { ...whole, workYear: 0 }, ''],
  [[counselling, ownTopic], contact, ''],
  // A custom revision needs a resume, or a link to a portfolio.
  [[ownRevision], whole, '请选择简历，或贴上要修改的内容'],
  [[ownRevision], { ...whole, remark: '作品集：https://velto.example/xiaoman' }, ''],
  [[{ ...career, gmtReservation: '2027-01-08' }], whole, '请选择职业规划预约时间'],
])('an order of %# is missing something', (chosen, customer, fault) => {
  expect(orderFault(chosen, { ...noCustomer, ...customer }).text).toBe(fault)
})

/**
 * Any nonzero id counts as a chosen resume. The ifExpedited of 0 from noChoice counts as an
 * answer; only undefined is missing.
 */
const revised = { ...chinese, userSubmitCvId: 4 }
const meeting = { ...career, gmtReservation: '2027-01-08', reservationStart: '20:00' }
// Here the job and the services are checked before the name, and workYear isn't checked at all.
it.each([
  [[], whole, '请选择服务类型'],
  [[chinese], contact, '请选择目标求职行业'],
  [[chinese], { ...whole, userName: '' }, '请选择一份中文简历'],
  [[{ ...revised, ifExpedited: undefined }], whole, '请选择中文简历修改时间'],
  [[career], whole, '请选择职业规划预约日期'],
  [[{ ...meeting, reservationStart: '' }], whole, '请选择职业规划预约时间'],
  [[meeting], { ...whole, userName: '' }, '请选择一份简历'],
  [[meeting, revised], { ...whole, userWechat: '' }, '请填写微信号'],
  [[meeting], { ...whole, submitCvId: 4 }, '请填写咨询导师的问题'],
  [[meeting, revised], { ...whole, workYear: 0, remark: '运营还是产品？' }, ''],
])('an order of standard services %# is missing something', (chosen, customer, fault) => {
  expect(standardFault(chosen, { ...noCustomer, ...customer }).text).toBe(fault)
})

it('a question has at least thirty characters', () => {
  // Length 0 gets its own message, 29 is one short, and 30 returns an empty text, which the
  // negation turns into true.
  expect([0, 29, 30].map(length => !tutorQuestionFault('字'.repeat(length)))).toEqual([false, false, true])
})
