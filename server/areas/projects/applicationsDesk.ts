/*
 * Puts three queues before the staff: new applications, payments that are awaited, and
 * participants. A decision moves the applied project to its next state and then tells the
 * applicant by mail and in the app. Submitted becomes accepted or refused, accepted becomes
 * admitted or refused, and admitted can become refunded. Without a fee, one approval leads
 * straight through accepted to admitted. What the applicant typed is in the application record,
 * while state, fee and contract are in the applied project, so the helpers often need both.
 */
import type { AppliedProject } from '@domain/projects/applications'
import type { Area } from '../../api'
import type { Services } from '../../services'
import type { Queue } from '../../services/desk'
import { addMonths, formatDate } from '@domain/dates'
import { orderTypes, yuan } from '@domain/money/orders'
import { operator } from '@domain/operator'
import { applicationSteps, entryCards } from '@domain/projects/applicationForms'
import { projectStates } from '@domain/projects/applications'
import { projectFee } from '@domain/projects/prices'

/** All that staff read before they decide. */
function detailsOf(
  { applicationId }: AppliedProject,
  { projectApplications: applications }: Services,
) {
  const application = applications.records.get(applicationId)!
  // Follows the steps of the form. A field without a value is dropped, and a step with no filled
  // field loses its heading as well.
  const typed = applicationSteps(application.projectCrowd).flatMap(({ title, fields }) => {
    const filled = fields.flatMap(({ field, label }) => {
      const value = application[field as 'userName']
      return value ? [`${label}：${field === 'headImg' ? `/file/images/${value}` : value}`] : []
    })
    return filled.length ? [`【${title}】`, ...filled] : []
  })
  // Both kinds keep the order of `place`. Empty parts are filtered out before joining, so that no
  // separator stands beside nothing.
  const entries = [
    ...applications.education.find({ applicationId }, { by: 'place' }).map(entryCards.education),
    ...applications.english.find({ applicationId }, { by: 'place' }).map(entryCards.english),
  ].map(({ title, lines }) => [title, ...lines].filter(Boolean).join(' | '))
  return [
    `申请编号：${application.applyNo}`,
    ...typed,
    ...(entries.length ? ['【学习经历】', ...entries] : []),
    ...(application.attachedCvUrl ? [`简历：/file/images/${application.attachedCvUrl}`] : []),
  ].join('\n')
}

/** What staff decide of an application, project by project, and how the applicant hears of it. */
export const applicationsDesk: Area = (_, services) => {
  const { address, commissions, desk, earnings, messages, now, outbox, projects, users } = services
  const { projectApplications: applications } = services
  const { applied } = applications

  /** With the applicant's own price: nobody at the desk reads it elsewhere. */
  function title(one: AppliedProject) {
    const { userName } = applications.records.get(one.applicationId)!
    const { fee, projectName, gmtStart } = applications.shown(one)
    // A fee of zero, or none fixed yet, is left out instead of being shown as a price.
    return `${userName} · ${projectName} · ${gmtStart}开始${fee ? ` · ¥${yuan(fee)}` : ''}`
  }

  /** By mail, as the result page says, and in the app. */
  function tell(one: AppliedProject, subject: string, lines: string[]) {
    const { email, userName, applyNo, projectCrowd } = applications.records.get(one.applicationId)!
    const { projectName } = applications.shown(one)
    const page = `/pages/project/${projectCrowd ? 'applyResultV2' : 'applyResult'}?applyNo=${applyNo}&applyLinkId=${one.id}`
    // The contract goes with good news alone: a mail about a refusal or a refund carries no
    // attachment, even if there is a contract.
    const isGood = one.state === projectStates.accepted || one.state === projectStates.admitted
    outbox.mail(
      email,
      `${subject}：${projectName}`,
      [`${userName}，你好：`, ...lines, `查看申请：${address.link(page)}`].join('\n'),
      { attachments: isGood && one.contract ? [one.contract] : [] },
    )
    // A parent may have applied for each of their children.
    const about = projectCrowd ? `${projectName}（${userName}）` : projectName
    // The lines are joined with nothing between them here, so each but the last must end with its
    // own punctuation.
    messages.notify(one.userId, subject, `${about}：${lines.join('')}`, page)
  }

  // Moves first and passes on the moved record, because `tell` decides by its state whether to
  // attach the contract.
  function admit(one: AppliedProject) {
    const admitted = applications.move(one, projectStates.admitted)
    tell(admitted, '录取通知书', [
      '恭喜，你被录取了。',
      '课程安排和资料包在项目主页领取：打开App，进入“我的申请”，点这个项目。',
    ])
    return admitted
  }

  // Fixes the fee from the price of the term and the user's present membership, and stores it
  // before the move. The payment queue later reads this stored fee for the commission.
  function accept(one: AppliedProject) {
    const { price } = projects.terms.get(one.termId)!
    const fee = projectFee(price, users.get(one.userId))
    const accepted = applications.move(applied.update(one.id, { fee }), projectStates.accepted)
    // Nobody waits for a payment of nothing.
    if (!fee)
      return admit(accepted)
    // The price is in yuan and the fee in cents: for a price of 1000, a fee of 98000 is below
    // 100000 and gets the remark, and 100000 does not.
    const reduced = fee < price * 100 ? '（求职会员9.8折）' : ''
    tell(accepted, '缴费通知书', [
      `申请已通过审核。项目费${yuan(fee)}元${reduced}，项目合同书在邮件附件里。`,
      `缴费请联系${operator.phone}，收到后会发录取通知书。`,
    ])
  }

  // Used for a new application and for one sent back from the payment queue. An empty reason
  // leaves out its line.
  const refuse = (one: AppliedProject, reason: string) => tell(
    applications.move(one, projectStates.refused, reason),
    '申请未通过',
    ['修改申请表以后，可以再次提交。', reason && `原因：${reason}`].filter(Boolean),
  )

  function shown(one: AppliedProject) {
    const { applicationId, id, termId, projectId } = one
    const { birthTime, idCard, projectCrowd } = applications.records.get(applicationId)!
    const admitted = applied.count({ termId, state: projectStates.admitted })
    // Each note is either text or false, and the filter drops the false ones. The age is a
    // comparison of texts: a birth date later than the day 216 months ago means under 18, which
    // needs both dates in the same year-first form.
    const beside = [
      `这一期已录取${admitted}人，共${projects.get(projectId).places}个名额`,
      applications.twins(one, idCard).some(other => other.id !== id) && '同一个证件号码的人，这一期还有另一份申请',
      // In the projects for pupils a guardian has signed.
      !projectCrowd && birthTime > formatDate(addMonths(now(), -18 * 12)) && '申请人未满18岁，通过以前先请监护人同意',
    ].filter(Boolean).join('\n')
    // Admitted without the mark of payment means that there was no fee: `accept` admits such an
    // application itself, while the payment queue sets `ifPaid` before it admits.
    const isFree = one.state === projectStates.admitted && !one.ifPaid
    return { id, title: title(one), details: detailsOf(one, services), beside, isOver: isFree }
  }

  /** Those who may be meant by a call or a payment: nobody at the desk has to do anything before it comes. */
  const foundBy = (where: Partial<AppliedProject>): Pick<Queue, 'waiting' | 'lookup' | 'ifAnytime'> => ({
    ifAnytime: true,
    lookup: '姓名、手机号或申请编号',
    // Without a search text no filter on applications is added. A search that matches nobody gives
    // an empty array, which is truthy, so the filter is still passed on and the search isn't
    // mistaken for no search. The keys of `one` come last and win over `where`.
    waiting(one, first, sought) {
      const of = (field: 'userName' | 'phone' | 'applyNo') => applications.records.find({ [field]: sought })
      const applicationId = sought && [of('userName'), of('phone'), of('applyNo')].flat().map(({ id }) => id)
      return applied
        .find({ ...where, ...applicationId && { applicationId }, ...one }, { latestFirst: true, ...first })
        .map(shown)
    },
  })

  /** What a commission of the fee is known by. */
  const paymentOf = ({ applicationId, id }: AppliedProject) =>
    `${applications.records.get(applicationId)!.applyNo}-${id}`

  desk.queues.push(
    {
      title: '项目申请',
      choices: ['通过', '不通过'],
      waiting: (one, first) => applied.find({ state: projectStates.submitted, ...one }, first).map(shown),
      decide(id, choice, reason) {
        const one = applied.get(id)!
        return choice === '通过' ? accept(one) : refuse(one, reason)
      },
    },
    {
      title: '项目缴费',
      // Many read their contract only now, and find a slip in it.
      choices: ['已缴费，录取', '退回'],
      remark: '退回的原因，对方会看到',
      ifFinal: true,
      ...foundBy({ state: projectStates.accepted }),
      decide(id, choice, reason) {
        if (choice === '退回')
          return refuse(applied.get(id)!, reason)
        // The payment is marked before the move, so the admitted record already carries it.
        const one = admit(applied.update(id, { ifPaid: 1 }))
        const { shareUserId: by } = applications.records.get(one.applicationId)!
        // Free applications never come this way and so earn no commission. The key from
        // `paymentOf` must stay the same for the life of the application, since the refund finds
        // the commission by it.
        commissions.earn(
          {
            userId: one.userId,
            orderType: orderTypes.project,
            goodsName: applications.shown(one).projectName,
            totalFee: one.fee,
            outTradeNo: paymentOf(one),
          },
          { by },
        )
      },
    },
    {
      // Who looks after them must reach them, and whoever they have named for an emergency.
      title: '项目参加者',
      choices: ['已退费'],
      ifFinal: true,
      ...foundBy({ state: projectStates.admitted }),
      // Revokes the commission under the key it was earned with: application number A7 and id 12
      // give "A7-12" both times.
      decide(id, _, remark) {
        const one = applications.move(applied.get(id)!, projectStates.refunded)
        earnings.revoke(paymentOf(one))
        tell(one, '项目费已退还', ['项目费已退还，你不再参加这个项目。', remark].filter(Boolean))
      },
    },
  )
}
