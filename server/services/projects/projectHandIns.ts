import type { AppliedProject, ProjectApplication } from '@domain/projects/projectApplications'
import type { User } from '@domain/records'
import type { Provides, Services } from '..'
import { agreement, terms } from '@domain/agreements'
import { addDays, dottedDate, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { operator } from '@domain/operator'
import { applicationSteps, firstProblem } from '@domain/projects/projectApplicationForms'
import { projectApplicationStates, projectStates, projectsToHandIn } from '@domain/projects/projectApplications'
import { fileName } from '@domain/resumes/fileName'
import { escapeHtml } from '@domain/richText'
import { userKey } from '../../http/caller'
import { Refusal } from '../../refusals'

declare module '..' {
  interface Services { projectHandIns: ProjectHandIns }
}

export const provides: Provides = {
  projectHandIns: services => new ProjectHandIns(services),
}

const line = (name: string, value: string) => `<p>${name}：${escapeHtml(value)}</p>`

type Dependencies = Pick<
  Services,
  | 'deadlines' | 'attachments' | 'files' | 'printer' | 'projectApplications' | 'projects'
  | 'store'
>

/** Submits applications. Resume and contracts are saved as PDFs, as they are at that moment. */
export class ProjectHandIns {
  constructor(private services: Dependencies) {
    const { projectApplications: applications, deadlines } = services
    deadlines.on('pupilHealth', id =>
      applications.records.find({ id }).forEach(() => applications.records.update(id, { ifDrugAllergy: '' })))
  }

  /**
   * Submits an application. After a decision only refused projects are submitted again: all, or those in `projectIds`.
   */
  async handIn(user: User, application: ProjectApplication, projectIds: number[] = []) {
    const projects = projectsToHandIn(application, this.services.projectApplications.projectsOf(application)).filter(
      ({ projectId }) => !application.state || !projectIds.length || projectIds.includes(projectId),
    )
    const problem = firstProblem(
      this.services.projectApplications.forForm(application),
      projects.map(this.services.projectApplications.chosen),
    )
    if (problem)
      throw new Refusal(`第${problem.step}步：${problem.fault}`)

    const resume = application.cvId ? await this.services.attachments.print(application.cvId, user) : undefined
    const contracts: AppliedProject['contract'][] = []
    for (const applied of projects) contracts.push(await this.contract(user, application, applied))

    this.services.store.transaction(() => {
      // The application may have been changed on another device while the PDFs were made.
      const { applied, records } = this.services.projectApplications
      const isUnchanged = projects.every(({ id, state, termId }) => applied.count({ id, state, termId }))
        && (application.state || applied.count({ applicationId: application.id }) === projects.length)
      if (!isUnchanged)
        throw new Refusal('申请刚刚在别处提交或改过，请重新打开')
      // Only this account is checked here: a parent may have applied for several children, but not twice for the same
      // child.
      const { userId, idCard } = application
      const [duplicate] = projects.flatMap(project =>
        this.services.projectApplications.sameApplicant(project, idCard, { userId }))
      if (duplicate) {
        // The form was filled with the last application, so it may still have the identity card number of a sibling.
        const { userName } = records.get(duplicate.applicationId)!
        const { projectName } = this.services.projects.get(duplicate.projectId)
        throw new Refusal(`${userName}已经申请过「${projectName}」的这个时间段，证件号码相同。请核对号码，或到“项目申请”里看进度`)
      }
      projects.forEach(({ id }, index) =>
        this.services.projectApplications.setState(
          this.services.projectApplications.applied.update(id, { contract: contracts[index] }),
          projectStates.submitted,
        ),
      )
      this.services.projectApplications.records.update(application.id, {
        state: application.state || projectApplicationStates.submitted,
        lastStep: applicationSteps(application.projectCrowd).length,
        gmtSubmit: formatLongDate(this.services.store.now()),
        attachedCvUrl: resume?.url ?? '',
      })
      // The contract promises to delete health data some time after the last day.
      const lastDay = Math.max(
        ...this.services.projectApplications
          .projectsOf(application)
          .map(applied => parseLongDate(this.services.projectApplications.shown(applied).gmtEnd)),
      )
      if (application.ifDrugAllergy)
        this.services.deadlines.set('pupilHealth', application.id, addDays(new Date(lastDay), terms.keepDays))
    })
  }

  /** The contract as a PDF. A pupil's guardian has signed it; others agree when they first open the workspace. */
  private async contract(
    user: User,
    application: ProjectApplication,
    { projectId, termId }: AppliedProject,
  ): Promise<{ name: string, url: string }> {
    const { organiser, projectName } = this.services.projects.get(projectId)
    const { gmtStart, price, priceZh } = this.services.projects.openTerm(projectId, termId)
    const { company, phone, email } = operator
    const { title, html } = agreement(application.projectCrowd ? 'pupil' : 'project', {
      organiser,
      project: projectName,
      start: dottedDate(gmtStart),
      price,
      priceText: priceZh,
      company,
      phone,
      email,
    })
    const { userName, signUrl, emergencyContact, emergencyContactRelation } = application
    const today = dottedDate(formatDate(this.services.store.now()))
    const head = application.projectCrowd
      ? ''
      : [
          line('项目', projectName),
          line('开始日期', dottedDate(gmtStart)),
          line('项目费', price ? `${price}元（${priceZh}），求职会员9.8折` : '不收费'),
        ].join('')
    const foot = application.projectCrowd
      ? `<p>监护人${escapeHtml(`${emergencyContact}（${emergencyContactRelation}）`)}签名：<img src="${this.services.files.signature(signUrl, user)}" alt="签名"></p>`
      : '<p>参加者第一次进入项目主页时，在线确认本协议。</p>'
    const pdf = await this.services.printer.document(
      title,
      `<h1>${title}</h1>${head}${html}<div class="signature">${foot}<p>参加者：${escapeHtml(userName)}<br>${today}</p></div>`,
      userKey(user),
    )
    const { name, url } = this.services.files.save(pdf, `${fileName(`${title}-${projectName}`)}.pdf`, user)
    return { name, url }
  }
}
