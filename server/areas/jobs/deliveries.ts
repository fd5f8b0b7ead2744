/*
 * Lets users apply to a position by mailing their resume to the employer, and shows them what
 * became of it. An application starts with status 0; the desk's queue sets it to 1 once viewed or
 * to 2 with a reason if unsuitable. The user's list and counts read the same records.
 */
import type { JobDelivery } from '@domain/records'
import type { Area } from '../../api'
import { formatDate } from '@domain/dates'
import { fileName, titleOf } from '@domain/resumes/fileName'
import { check, paged } from '../../api'

/** Applying to positions. The employer's side is decided at /desk. */
export const deliveries: Area = ({ get, waiting }, { store, now, jobs, users, resumes, files, printer, outbox, tasks, desk }) => {
  const deliveries = store.records('jobsDelivery')
  // Only applications of the current day count, so the task is open again each morning.
  tasks.done[15] = ({ id }) => deliveries.find({ userId: id }).some(({ gmtCreate }) => gmtCreate.startsWith(formatDate(now())))

  /** Mails the online resume, as it is now, to the employer. */
  waiting.put('app/email/sendemail/sendAndDeliverySimple', async ({ user, body }) => {
    const position = jobs.get(body.companyJobsId, user)
    // A function rather than a value, because the answer can change while the PDF is being
    // printed.
    const isSent = () => deliveries.count({ userId: user.id, companyJobsId: position.id }) > 0
    check(position.jobStatus ? undefined : '职位已关闭')
    check(isSent() ? '你已经投递过这个职位' : undefined)
    check(resumes.lacking(user, users.jobInfo(user)))
    const source = resumes.toPrint(user.onlineCvId, user)
    const title = titleOf(source.resume, source.basic)
    const pdf = await printer.pdf(source)
    // Nothing is stored before the PDF exists, so a failed print leaves no application behind and
    // the user can try again.
    store.transaction(() => {
      // Another tap may have been quicker.
      check(isSent() ? '你已经投递过这个职位' : undefined)
      const { url, name } = files.keep(pdf, `${fileName(title)}.pdf`, user)
      deliveries.insert({ userId: user.id, companyJobsId: position.id, deliveryStatus: 0, reason: '' })
      outbox.mail(position.resumeEmail, `应聘${position.jobName}：${source.basic.name}`, '您好，附件是我的简历，请查收。', [{ url, name }])
    })
  })

  get('app/recruitment/jobsdelivery/myJobDelivery', ({ user, query }) => {
    // A missing status becomes -1 and selects all applications. The test is `>= 0`, because 0 is
    // itself a status to filter by.
    const wanted = Number(query.deliveryStatus ?? -1)
    const found = deliveries.find({ userId: user.id, ...wanted >= 0 && { deliveryStatus: wanted } }, { latestFirst: true })
    return { list: paged(found, query, ({ id, userId, ...delivery }): JobDelivery => ({ ...delivery, jobsDeliveryId: id, jobsEntity: jobs.get(delivery.companyJobsId, user) })) }
  })

  // An application found unsuitable moves from 1 to 2 and so leaves the viewed count.
  get('app/recruitment/jobsdelivery/getDeliveryNum', ({ user }) => ({
    deliveredNum: deliveries.count({ userId: user.id }),
    deliveredViewNum: deliveries.count({ userId: user.id, deliveryStatus: 1 }),
  }))

  desk.queues.push({
    title: '职位投递',
    choices: ['已查看', '不合适'],
    // Viewed applications stay in the queue, as they may still turn out unsuitable. Status 2 takes
    // them off it.
    waiting: () => deliveries.find({ deliveryStatus: [0, 1] }).map(({ id, userId, companyJobsId, deliveryStatus }) => {
      const { jobName, companyName } = jobs.get(companyJobsId)
      return { id, title: `${jobName} · ${companyName}`, details: `用户 ${userId} 的简历已寄到邮箱${deliveryStatus ? '，已查看' : ''}；不合适时，备注写明原因` }
    }),
    decide(id, choice, reason) {
      // Any choice other than the exact text for unsuitable marks the application as viewed, and
      // the reason is then not stored.
      deliveries.update(id, choice === '不合适' ? { deliveryStatus: 2, reason } : { deliveryStatus: 1 })
    },
  })
}
