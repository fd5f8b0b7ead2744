import type { AppliedProject } from '@domain/projects/projectApplications'
import type { Area } from '../../api'
import type { Services } from '../../services'
import type { DeskQueue } from '../../services/desk'
import { addMonths, formatDate } from '@domain/dates'
import { orderTypes, yuan } from '@domain/money/orders'
import { operator } from '@domain/operator'
import { projectFee } from '@domain/projects/prices'
import { applicationSteps, entryCards } from '@domain/projects/projectApplicationForms'
import { projectStates } from '@domain/projects/projectApplications'

/** Everything that the staff need to read before they decide on an application. */
function detailsOf(
  { applicationId }: AppliedProject,
  { projectApplications: applications }: Services,
) {
  const application = applications.records.get(applicationId)!
  const typed = applicationSteps(application.projectCrowd).flatMap(({ title, fields }) => {
    const filled = fields.flatMap(({ field, label }) => {
      const value = application[field as 'userName']
      return value ? [`${label}：${field === 'headImg' ? `/file/images/${value}` : value}`] : []
    })
    return filled.length ? [`【${title}】`, ...filled] : []
  })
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

/** The staff's decisions on applied projects, and the messages about them to applicants. */
export const applicationsDesk: Area = (_, services) => {
  const { address, commissions, desk, earnings, messages, now, outbox, projects, users } = services
  const { projectApplications: applications } = services
  const { applied } = applications

  /** The title of an application. Contains the price for this applicant, which the staff can't see anywhere else. */
  function title(project: AppliedProject) {
    const { userName } = applications.records.get(project.applicationId)!
    const { fee, projectName, gmtStart } = applications.shown(project)
    return `${userName} · ${projectName} · ${gmtStart}开始${fee ? ` · ¥${yuan(fee)}` : ''}`
  }

  /** Informs the applicant by mail and in the app. */
  function inform(project: AppliedProject, subject: string, lines: string[]) {
    const { email, userName, applyNo, projectCrowd } = applications.records.get(project.applicationId)!
    const { projectName } = applications.shown(project)
    const page = `/pages/project/${projectCrowd ? 'applyResultV2' : 'applyResult'}?applyNo=${applyNo}&applyLinkId=${project.id}`
    const isPositive = project.state === projectStates.accepted || project.state === projectStates.admitted
    outbox.mail(
      email,
      `${subject}：${projectName}`,
      [`${userName}，你好：`, ...lines, `查看申请：${address.link(page)}`].join('\n'),
      { attachments: isPositive && project.contract ? [project.contract] : [] },
    )
    // A parent may have applied for several children.
    const about = projectCrowd ? `${projectName}（${userName}）` : projectName
    messages.notify(project.userId, subject, `${about}：${lines.join('')}`, page)
  }

  function admit(project: AppliedProject) {
    const admitted = applications.setState(project, projectStates.admitted)
    inform(admitted, '录取通知书', [
      '恭喜，你被录取了。',
      '课程安排和资料包在项目主页领取：打开App，进入“我的申请”，点这个项目。',
    ])
    return admitted
  }

  function accept(project: AppliedProject) {
    const { price } = projects.terms.get(project.termId)!
    const fee = projectFee(price, users.get(project.userId))
    const accepted = applications.setState(applied.update(project.id, { fee }), projectStates.accepted)
    // Free projects admit the applicant at once, because there is no payment to wait for.
    if (!fee)
      return admit(accepted)
    const reduced = fee < price * 100 ? '（求职会员9.8折）' : ''
    inform(accepted, '缴费通知书', [
      `申请已通过审核。项目费${yuan(fee)}元${reduced}，项目合同书在邮件附件里。`,
      `缴费请联系${operator.phone}，收到后会发录取通知书。`,
    ])
  }

  const refuse = (project: AppliedProject, reason: string) => inform(
    applications.setState(project, projectStates.refused, reason),
    '申请未通过',
    ['修改申请表以后，可以再次提交。', reason && `原因：${reason}`].filter(Boolean),
  )

  function shown(project: AppliedProject) {
    const { applicationId, id, termId, projectId } = project
    const { birthTime, idCard, projectCrowd } = applications.records.get(applicationId)!
    const admitted = applied.count({ termId, state: projectStates.admitted })
    const context = [
      `这一期已录取${admitted}人，共${projects.get(projectId).places}个名额`,
      applications.sameApplicant(project, idCard).some(other => other.id !== id) && '同一个证件号码的人，这一期还有另一份申请',
      // Applicants under 18 need their guardian's consent. Pupils' guardians have already signed in the application.
      !projectCrowd && birthTime > formatDate(addMonths(now(), -18 * 12)) && '申请人未满18岁，通过以前先请监护人同意',
    ].filter(Boolean).join('\n')
    const isFree = project.state === projectStates.admitted && !project.ifPaid
    return { id, title: title(project), details: detailsOf(project, services), context, isReadOnly: isFree }
  }

  /** A queue in which the staff look up applicants who have called or paid. Its entries aren't pending tasks. */
  const lookup = (where: Partial<AppliedProject>): Pick<DeskQueue, 'waiting' | 'lookup' | 'ifAnytime'> => ({
    ifAnytime: true,
    lookup: '姓名、手机号或申请编号',
    waiting(byId, limit, search) {
      const matching = (field: 'userName' | 'phone' | 'applyNo') => applications.records.find({ [field]: search })
      const applicationId = search
        && [matching('userName'), matching('phone'), matching('applyNo')].flat().map(({ id }) => id)
      return applied
        .find({ ...where, ...applicationId && { applicationId }, ...byId }, { latestFirst: true, ...limit })
        .map(shown)
    },
  })

  /** The order number for the commission that a promoter gets from the project fee. */
  const paymentOf = ({ applicationId, id }: AppliedProject) =>
    `${applications.records.get(applicationId)!.applyNo}-${id}`

  desk.queues.push(
    {
      title: '项目申请',
      choices: ['通过', '不通过'],
      waiting: (byId, limit) => applied.find({ state: projectStates.submitted, ...byId }, limit).map(shown),
      decide(id, choice, reason) {
        const project = applied.get(id)!
        return choice === '通过' ? accept(project) : refuse(project, reason)
      },
    },
    {
      title: '项目缴费',
      // The staff can still refuse, because applicants only get the contract now and may find mistakes in it.
      choices: ['已缴费，录取', '退回'],
      remark: '退回的原因，对方会看到',
      ifFinal: true,
      ...lookup({ state: projectStates.accepted }),
      decide(id, choice, reason) {
        if (choice === '退回')
          return refuse(applied.get(id)!, reason)
        const project = admit(applied.update(id, { ifPaid: 1 }))
        const { shareUserId: by } = applications.records.get(project.applicationId)!
        commissions.earn(
          {
            userId: project.userId,
            orderType: orderTypes.project,
            goodsName: applications.shown(project).projectName,
            totalFee: project.fee,
            outTradeNo: paymentOf(project),
          },
          { by },
        )
      },
    },
    {
      // The list has the contact details of participants, and their emergency contacts.
      title: '项目参加者',
      choices: ['已退费'],
      ifFinal: true,
      ...lookup({ state: projectStates.admitted }),
      decide(id, _, remark) {
        const project = applications.setState(applied.get(id)!, projectStates.refunded)
        earnings.revoke(paymentOf(project))
        inform(project, '项目费已退还', ['项目费已退还，你不再参加这个项目。', remark].filter(Boolean))
      },
    },
  )
}
