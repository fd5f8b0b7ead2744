/*
 * Follows one application from the job page through the mail to the employer and the staff's
 * decisions to the applicant's own list. The steps build on each other, since the resume must be
 * complete before it is sent, and sent before the queue has an entry.
 */
import { expect, it, vi } from 'vitest'
import { openPage } from '@/platform/pages'
import { openApp, student } from '../../../tests/kit'
import { online } from '../../../tests/onlineResume'

it('an online resume goes to the employer once, and its owner reads what became of it', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=1', {
    as: student,
    given(services, user) {
      // Replaces the PDF printing with a fixed buffer, so that the mail gets an attachment without
      // rendering a resume.
      vi.spyOn(services.printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
      online()(services, user)
    },
  })
  const { jobs, users, resumes, outbox, desk, tasks } = app.services
  await app.tap('投递简历')
  await app.sees('系统检测到您尚未完善在线简历')
  await app.tap('暂不完善')

  users.records.update(app.user.id, { ifRecommend: 1 })
  await app.tap('投递简历')
  await app.sees('把在线简历投递给')
  // What the account says of the resume doesn't count, but the resume.
  resumes.basics.update(resumes.basic(1).id, { headImg: '' })
  await app.tap('投递')
  await app.sees('基本信息中头像未完善!')
  resumes.basics.update(resumes.basic(1).id, { headImg: 'a.png' })
  await app.tap('投递简历')
  await app.sees('把在线简历投递给')
  await app.tap('投递')
  await app.sees('投递成功！')
  await app.sees('已投递')
  await app.sees('已完成【投递简历】任务')
  expect(outbox.lastTo(jobs.get(1).resumeEmail)).toMatchObject({ attachments: [{ name: expect.stringMatching(/\.pdf$/) }] })
  expect(tasks.list(users.get(app.user.id)!).find(({ id }) => id === 15)!.ifComplete).toBe(true)

  const queue = desk.queues.find(({ title }) => title === '职位投递')!
  // 已查看 leaves the entry in the queue, so `waiting()[0]` finds it again for the second decision.
  // 不合适 removes it.
  queue.decide(queue.waiting()[0].id, '已查看', '')
  queue.decide(queue.waiting()[0].id, '不合适', '岗位已招满')
  expect(queue.waiting()).toEqual([])
  void openPage('/pages/recruitment/myDelivery', { itemId: 2 })
  await app.sees('不合适 · 岗位已招满')
})
