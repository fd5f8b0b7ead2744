import type { User } from '@domain/records'
import type { LinkField, ShareLink, SubmittedResume } from '@domain/schools/links'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { terms } from '@domain/agreements'
import { addDays } from '@domain/dates'
import { firstError } from '@domain/forms'
import { fileName } from '@domain/resumes/fileName'
import { asTeacher, linkFieldNames, linkFormFields } from '@domain/schools/links'
import { Refusal, refuseIf, requireOwn } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    shareLink: ShareLink
    handedInResume: SubmittedResume
  }
}
declare module '..' {
  interface Services { resumeLinks: ResumeLinks }
}

export const provides: Provides = {
  resumeLinks: services => new ResumeLinks(services),
}

type Dependencies = Pick<
  Services,
  | 'deadlines' | 'attachments' | 'files' | 'coverLetters' | 'messages' | 'outbox' | 'schoolHomework'
  | 'store'
>

/** Links by which teachers collect resumes. Each submission keeps the resume as it was then. */
export class ResumeLinks {
  readonly records: Records<ShareLink>
  readonly handedIn: Records<SubmittedResume>

  constructor(private services: Dependencies) {
    const { store, deadlines } = services
    this.records = store.records('shareLink')
    this.handedIn = store.records('handedInResume')
    deadlines.on('handedInResume', id => this.deleteSubmission(id))
  }

  get(id: unknown) {
    const link = this.records.get(id)
    if (!link)
      throw new Refusal('链接不存在或已停用', 404)
    return link
  }

  of(user: User, { id: shareLinkId }: ShareLink) {
    return this.handedIn.first({ userId: user.id, shareLinkId })
  }

  async handIn(
    user: User,
    { shareLinkId, cvId, ...answers }: { shareLinkId: number, cvId: number } & Record<LinkField, string>,
  ) {
    const link = this.get(shareLinkId)
    // The client may repeat a submission if it didn't receive the response.
    if (link.ifHomework && this.of(user, link)?.cvId === cvId)
      return
    this.checkOpen(user, link)
    const formFields = linkFormFields(link)
    refuseIf(firstError(formFields, answers))
    const { url } = await this.services.attachments.print(cvId, user)
    this.services.store.transaction(() => {
      const submitted = Object.fromEntries(
        linkFieldNames.map(field => [field, formFields.some(formField => formField.field === field) ? answers[field] : '']),
      ) as Record<LinkField, string>
      try {
        // Meanwhile the student may have submitted on another device, or the link may have been closed.
        this.checkOpen(user, this.get(shareLinkId))
      }
      catch (fault) {
        this.services.files.remove({ url })
        throw fault
      }
      const { id } = this.handedIn.insert({ shareLinkId, userId: user.id, cvId, url, ...submitted })
      // Students are told that their resume is deleted after this time.
      this.services.deadlines.set('handedInResume', id, addDays(this.services.store.now(), terms.keepDays))
      const lines = formFields
        .filter(({ field }) => submitted[field as LinkField])
        .map(({ field, label }) => `${label}：${submitted[field as LinkField]}`)
      // The teacher may get hundreds of files, so their names say whose they are.
      const name = `${fileName(`${submitted.className} ${submitted.name}的简历`)}.pdf`
      this.services.outbox.mail(
        link.mailbox,
        `${link.title}：${submitted.name}`,
        [`${asTeacher(link.userName)}，你好：`, `${submitted.name}交来了简历，见附件。`, ...lines].join('\n'),
        {
          attachments: [{ name, url }],
          from: this.services.coverLetters.sender(user, [{ cvId }]),
          readerId: link.userId,
          page: `/pages/school-tutor/myShareLink?linkId=${link.id}`,
        },
      )
    })
  }

  /** Deletes a submission, so that the student can submit again. `teacher` is missing if the staff delete it. */
  sendBack(id: number, teacher?: User) {
    const { shareLinkId, userId } = this.handedIn.get(id) ?? {}
    const link = teacher ? requireOwn(this.records.get(shareLinkId), teacher) : this.get(shareLinkId)
    this.deleteSubmission(id)
    const page = link.ifHomework ? '/pages/school/chooseCv' : '/pages/school-tutor/chooseCv'
    this.services.messages.notify(
      userId!,
      '简历退回来了',
      `${teacher ? asTeacher(link.userName) : '平台'}退回了您交到“${link.title}”的简历，改好以后可以重新交。`,
      `${page}?linkId=${link.id}`,
    )
  }

  /** Throws if the user has submitted this homework already, or isn't in the target group. */
  private checkOpen(user: User, link: ShareLink) {
    if (!link.ifHomework)
      return
    this.services.schoolHomework.check(link, user)
    if (this.of(user, link))
      throw new Refusal('你已经交过了，每人交一次', 409)
  }

  /** Closes a link, deletes its submissions, and tells the students. */
  close(id: number) {
    const text = `“${this.records.get(id)?.title ?? '收简历的链接'}”已经停用，您交去的那一份不再保存。还在等老师回复的，请问问现在交给谁。`
    const handedIn = this.handedIn.find({ shareLinkId: id })
    handedIn.forEach(({ id }) => this.deleteSubmission(id))
    new Set(handedIn.map(({ userId }) => userId))
      .forEach(userId => this.services.messages.notify(userId, '老师不再收简历了', text))
    this.records.remove({ id })
  }

  /** When users close their account, their submissions are deleted and their links closed. */
  erase({ id: userId }: { id: number }) {
    this.records.find({ userId }).forEach(({ id }) => this.close(id))
    this.handedIn.find({ userId }).forEach(({ id }) => this.deleteSubmission(id))
  }

  /** Deletes a submission, and the mail to the teacher that contains the same data. */
  private deleteSubmission(id: number) {
    this.handedIn.find({ id }).forEach(({ url, userId }) => {
      this.services.outbox.deleteMailsWith(url, { id: userId })
      this.services.files.remove({ url })
    })
    this.services.deadlines.clear('handedInResume', id)
    this.handedIn.remove({ id })
  }
}
