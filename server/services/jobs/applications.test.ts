import type { Sent } from './enclosures'
import { Buffer } from 'node:buffer'
import { findSample } from '@domain/resumes/samples'
import { plainLines } from '@domain/richText'
import { createServer } from '@server/app'
import { expect, it, vi } from 'vitest'
import { online } from '../../../tests/onlineResume'

const { services } = createServer()
const { applications, enclosures, files, jobEmails, jobs, messages, outbox, resumes, users } = services
vi.spyOn(services.printer, 'pdf').mockImplementation(async () => Buffer.from('%PDF'))
let people = 0

/** Somebody without an address in the account, who has an online resume and another one with an address of its own. */
function applicant() {
  const user = users.create({ tel: String(13900000000 + people++) })
  const other = resumes.create(user, findSample(784)!, { resumeName: '简历' })
  online()(services, user)
  resumes.basics.update(resumes.basic(other.id).id, { name: '宋佳怡', email: 'jia@studio.cn' })
  const { url } = files.keep(Buffer.from('%PDF'), '简历.pdf', user)
  return { user: users.get(user.id)!, other, url }
}

const greeting = '您好，我是宋佳怡，想应聘产品经理（应届）。附件是我的简历，请查收。'

it.each<[string, letter: string, sent: ((one: ReturnType<typeof applicant>) => Sent[]) | undefined, object]>([
  ['with nothing chosen', '', undefined, { subject: '应聘产品经理（应届）-宋佳怡', replyTo: 'song@mail.cn', files: ['宋佳怡的简历.pdf'], text: greeting }],
  ['with a letter for another position', '应聘小学语文教师-宋佳怡', undefined, { subject: '应聘产品经理（应届）-宋佳怡', replyTo: 'song@mail.cn', files: ['宋佳怡的简历.pdf'], text: '您好：\n我是宋佳怡。' }],
  ['with another resume', '', ({ other }) => [{ cvId: other.id }], { subject: '应聘产品经理（应届）-宋佳怡', replyTo: 'jia@studio.cn', files: ['宋佳怡的简历.pdf'], text: greeting }],
  ['with a file that says nothing', '求职信', ({ url }) => [{ url }], { subject: '求职信-产品经理（应届）-宋佳怡', replyTo: 'song@mail.cn', files: ['宋佳怡的简历.pdf'], text: '您好：\n我是宋佳怡。' }],
  ['without a file', '', () => [], { subject: '应聘产品经理（应届）-宋佳怡', replyTo: 'song@mail.cn', files: [], text: '您好，我是宋佳怡，想应聘产品经理（应届）。期待您的回复。' }],
])('what an employer receives %s', async (_, emailTitle, sent, received) => {
  const one = applicant()
  const letter = emailTitle && jobEmails.create(one.user, { emailTitle, emailBody: '<p>您好：</p><p>我是宋佳怡。</p>', lang: 0 })
  await applications.apply(one.user, [1], letter ? letter.id : 0, sent?.(one))
  const { subject, replyTo, text, attachments } = outbox.lastTo(jobs.get(1).resumeEmail)!
  expect({ subject, replyTo, text: plainLines(text), files: attachments.map(({ name }) => name) }).toEqual(received)
})

it.each([['护士', '贵单位'], ['产品经理', '贵公司']])('who wants to be a %s writes to %s', (expectJob, addressed) => {
  const { user } = applicant()
  resumes.basics.update(resumes.basic(user.onlineCvId).id, { expectJob })
  expect(jobEmails.templates(user)[0].content).toContain(addressed)
})

it('a letter that asks its sender for something goes to nobody', async () => {
  const { user } = applicant()
  const letter = jobEmails.create(user, { emailTitle: '应聘', emailBody: '<p>我每周可以到岗【每周几天】。</p>', lang: 0 })
  await expect(applications.apply(user, [3], letter.id)).rejects.toThrow('【每周几天】还没有填写')
  expect(applications.records.count({ userId: user.id })).toBe(0)
})

it('a moved interview keeps its place, and what is no longer so says it', async () => {
  const { user, other } = applicant()
  await applications.apply(user, [2], 0, [{ cvId: other.id }])
  const { id } = applications.records.first({ userId: user.id })!
  applications.invite(id, '2099-03-02T14:30', '三楼会议室')
  applications.invite(id, '2099-03-03T10:00', '')
  expect(applications.interviews.first({ deliveryId: id })!.note).toBe('三楼会议室')
  expect(messages.records.find({ userId: user.id }).map(({ title, content }) => [title, content.split('\n')[1]])).toEqual([
    ['收到面试邀请（已改期）', '面试时间：2099.03.02 14:30'],
    ['面试时间已改', '面试时间：2099.03.03 10:00（原定2099.03.02 14:30）'],
  ])
  applications.accept(user, applications.interviews.first({ deliveryId: id })!.id)
  expect(outbox.lastTo(jobs.get(2).resumeEmail)).toMatchObject({ replyTo: 'jia@studio.cn', text: '面试时间：2099.03.03 10:00\n我会准时参加' })
})

it('all attachments together have a limit', async () => {
  const { user } = applicant()
  const heavy = [1, 2].map(number => files.keep(Buffer.alloc(8 * 1024 ** 2), `作品${number}.pdf`, user))
  await expect(enclosures.pack(user, heavy)).rejects.toThrow('15MB')
})
