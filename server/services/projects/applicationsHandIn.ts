/*
 * Turns a filled-in application into a submitted one, with a contract file for each project that
 * goes in. `handIn` first picks the projects, checks the form and prints the resume and contracts,
 * all outside the transaction because these steps are awaited. One synchronous transaction then
 * checks that nothing changed in the meantime, and stores the contracts, the new states and the
 * deadline for health data together.
 */
import type { AppliedProject, ProjectApplication } from '@domain/projects/applications'
import type { User } from '@domain/records'
import type { Provides, Services } from '..'
import { agreement, terms } from '@domain/agreements'
import { addDays, dotted, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { operator } from '@domain/operator'
import { applicationSteps, firstGap } from '@domain/projects/applicationForms'
import { projectStates, toHandIn } from '@domain/projects/applications'
import { fileName } from '@domain/resumes/fileName'
import { escapeHtml } from '@domain/richText'
import { userKey } from '../../caller'
import { Refusal } from '../../refusals'

declare module '..' {
  interface Services { projectHandIns: ProjectHandIns }
}

export const provides: Provides = {
  projectHandIns: services => new ProjectHandIns(services),
}

/**
 * Only the value is escaped. The name goes into the HTML as it is, so it must be a fixed label.
 */
const line = (name: string, value: string) => `<p>${name}：${escapeHtml(value)}</p>`

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'deadlines' | 'enclosures' | 'files' | 'printer' | 'projectApplications' | 'projects'
  | 'store'
>

/** Hands applications in: whatever staff and applicants keep of them becomes a file now, as it is now. */
export class ProjectHandIns {
  constructor(private services: Needed) {
    const { projectApplications: applications, deadlines } = services
    // Registered once, when the service is built. Going through `find` means that an application
    // deleted before its deadline is skipped, not updated.
    deadlines.on('pupilHealth', id =>
      applications.records.find({ id }).forEach(() => applications.records.update(id, { ifDrugAllergy: '' })))
  }

  /** Of one that was decided already, only what was refused goes in again: all of it, or these projects. */
  async handIn(user: User, application: ProjectApplication, projectIds: number[] = []) {
    // While `state` is 0, `projectIds` is ignored: with [7], an application for projects 7 and 9
    // still hands in both. Once `state` is set, [7] hands in only 7, and an empty list means all
    // that `toHandIn` returned.
    const waiting = toHandIn(application, this.services.projectApplications.projectsOf(application)).filter(
      ({ projectId }) => !application.state || !projectIds.length || projectIds.includes(projectId),
    )
    // Checked before anything is printed, so an incomplete form creates no files.
    const gap = firstGap(
      this.services.projectApplications.seen(application),
      waiting.map(this.services.projectApplications.chosen),
    )
    if (gap)
      throw new Refusal(`第${gap.step}步：${gap.fault}`)

    const resume = application.cvId ? await this.services.enclosures.print(application.cvId, user) : undefined
    const contracts: AppliedProject['contract'][] = []
    // One after the other in the order of `waiting`, because the transaction pairs contracts and
    // projects by index.
    for (const applied of waiting) contracts.push(await this.contract(user, application, applied))

    this.services.store.transaction(() => {
      // Another phone may have been quicker.
      const { applied, records } = this.services.projectApplications
      // Each row must still have the state and term that its contract was made for. A first
      // hand-in also compares the totals: if a third project was added while two contracts were
      // printed, both rows still match, but 3 is not 2. Later hand-ins skip this, as projects
      // already decided count too.
      const isStillSo = waiting.every(({ id, state, termId }) => applied.count({ id, state, termId }))
        && (application.state || applied.count({ applicationId: application.id }) === waiting.length)
      if (!isStillSo)
        throw new Refusal('申请刚刚在别处提交或改过，请重新打开')
      // A parent may apply for each of their children.
      const { userId, idCard } = application
      // Searches only this account, by ID card number. The first match is enough to refuse, and
      // nothing has been written yet.
      const [known] = waiting.flatMap(one => this.services.projectApplications.twins(one, idCard, { userId }))
      if (known) {
        // The form begins with what was told of a sister: her number may have stayed there.
        const { userName } = records.get(known.applicationId)!
        const { projectName } = this.services.projects.get(known.projectId)
        throw new Refusal(`${userName}已经申请过「${projectName}」的这个时间段，证件号码相同。请核对号码，或到“项目申请”里看进度`)
      }
      // The contract is stored first, so `move` receives a row that already has it.
      waiting.forEach(({ id }, index) =>
        this.services.projectApplications.move(
          this.services.projectApplications.applied.update(id, { contract: contracts[index] }),
          projectStates.submitted,
        ),
      )
      // A first hand-in changes `state` from 0 to 1; a later one keeps its value. `lastStep`
      // becomes the number of steps, which marks the whole form as completed.
      this.services.projectApplications.records.update(application.id, {
        state: application.state || 1,
        lastStep: applicationSteps(application.projectCrowd).length,
        gmtSubmit: formatLongDate(this.services.store.now()),
        attachedCvUrl: resume?.url ?? '',
      })
      // The contract promises it.
      const lastDay = Math.max(
        ...this.services.projectApplications
          .projectsOf(application)
          .map(applied => parseLongDate(this.services.projectApplications.shown(applied).gmtEnd)),
      )
      // Counts from the latest end among all projects of the application, not just those handed in
      // now. If they end on 10 July and 20 August, `keepDays` runs from 20 August.
      if (application.ifDrugAllergy)
        this.services.deadlines.set('pupilHealth', application.id, addDays(new Date(lastDay), terms.keepDays))
    })
  }

  /** What both sides agree on. A pupil's guardian has signed it; others agree when they first enter the project. */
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
      start: dotted(gmtStart),
      price,
      priceText: priceZh,
      company,
      phone,
      email,
    })
    const { userName, signUrl, emergencyContact, emergencyContactRelation } = application
    const today = dotted(formatDate(this.services.store.now()))
    // Pupils' contracts get no summary above the text. For others, a price of 0 is shown as free
    // of charge.
    const head = application.projectCrowd
      ? ''
      : [
          line('项目', projectName),
          line('开始日期', dotted(gmtStart)),
          line('项目费', price ? `${price}元（${priceZh}），求职会员9.8折` : '不收费'),
        ].join('')
    const foot = application.projectCrowd
      ? `<p>监护人${escapeHtml(`${emergencyContact}（${emergencyContactRelation}）`)}签名：<img src="${this.services.files.signature(signUrl, user)}" alt="签名"></p>`
      : '<p>参加者第一次进入项目主页时，在线确认本协议。</p>'
    // `title` and `html` are inserted as markup, while the names typed by the applicant are
    // escaped.
    const pdf = await this.services.printer.document(
      title,
      `<h1>${title}</h1>${head}${html}<div class="signature">${foot}<p>参加者：${escapeHtml(userName)}<br>${today}</p></div>`,
      userKey(user),
    )
    const { name, url } = this.services.files.keep(pdf, `${fileName(`${title}-${projectName}`)}.pdf`, user)
    return { name, url }
  }
}
