import type { User } from '@domain/records'
import type { HandedIn, LinkField, ShareLink } from '@domain/schools/links'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { terms } from '@domain/agreements'
import { addDays } from '@domain/dates'
import { firstFault } from '@domain/forms'
import { fileName } from '@domain/resumes/fileName'
import { askedBy, asTeacher, linkFieldNames } from '@domain/schools/links'
import { check, own, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    shareLink: ShareLink
    handedInResume: HandedIn
  }
}
declare module '..' {
  interface Services { resumeLinks: ResumeLinks }
}

export const provides: Provides = {
  resumeLinks: services => new ResumeLinks(services),
}

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'deadlines' | 'enclosures' | 'files' | 'jobEmails' | 'messages' | 'outbox' | 'schoolHomework'
  | 'store'
>

/** Links by which teachers collect resumes. A resume arrives as it is at that moment. */
export class ResumeLinks {
  readonly records: Records<ShareLink>
  readonly handedIn: Records<HandedIn>

  constructor(private services: Needed) {
    const { store, deadlines } = services
    this.records = store.records('shareLink')
    this.handedIn = store.records('handedInResume')
    deadlines.on('handedInResume', id => this.forget(id))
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
    { shareLinkId, cvId, ...said }: { shareLinkId: number, cvId: number } & Record<LinkField, string>,
  ) {
    const link = this.get(shareLinkId)
    // Whoever never heard that it arrived sends it again.
    if (link.ifHomework && this.of(user, link)?.cvId === cvId)
      return
    this.checkOpen(user, link)
    const asked = askedBy(link)
    check(firstFault(asked, said))
    const { url } = await this.services.enclosures.print(cvId, user)
    this.services.store.transaction(() => {
      const told = Object.fromEntries(
        linkFieldNames.map(field => [field, asked.some(one => one.field === field) ? said[field] : '']),
      ) as Record<LinkField, string>
      try {
        // Another phone may have been quicker, and the teacher's work with us over.
        this.checkOpen(user, this.get(shareLinkId))
      }
      catch (fault) {
        this.services.files.remove({ url })
        throw fault
      }
      const { id } = this.handedIn.insert({ shareLinkId, userId: user.id, cvId, url, ...told })
      // Students are promised that it isn't kept for longer.
      this.services.deadlines.set('handedInResume', id, addDays(this.services.store.now(), terms.keepDays))
      const lines = asked
        .filter(({ field }) => told[field as LinkField])
        .map(({ field, label }) => `${label}：${told[field as LinkField]}`)
      // Among two hundred files their own titles, such as 运营岗.pdf, wouldn't say whose they are.
      const name = `${fileName(`${told.className} ${told.name}的简历`)}.pdf`
      this.services.outbox.mail(
        link.mailbox,
        `${link.title}：${told.name}`,
        [`${asTeacher(link.userName)}，你好：`, `${told.name}交来了简历，见附件。`, ...lines].join('\n'),
        {
          attachments: [{ name, url }],
          from: this.services.jobEmails.sender(user, [{ cvId }]),
          readerId: link.userId,
          page: `/pages/school-tutor/myShareLink?linkId=${link.id}`,
        },
      )
    })
  }

  /** The teacher lets a student hand in another one, or the staff do for a teacher who can't be reached. */
  sendBack(id: number, teacher?: User) {
    const { shareLinkId, userId } = this.handedIn.get(id) ?? {}
    const link = teacher ? own(this.records.get(shareLinkId), teacher) : this.get(shareLinkId)
    this.forget(id)
    const page = link.ifHomework ? '/pages/school/chooseCv' : '/pages/school-tutor/chooseCv'
    this.services.messages.notify(
      userId!,
      '简历退回来了',
      `${teacher ? asTeacher(link.userName) : '平台'}退回了您交到“${link.title}”的简历，改好以后可以重新交。`,
      `${page}?linkId=${link.id}`,
    )
  }

  /** Homework is handed in once. */
  private checkOpen(user: User, link: ShareLink) {
    if (!link.ifHomework)
      return
    this.services.schoolHomework.check(link, user)
    if (this.of(user, link))
      throw new Refusal('你已经交过了，每人交一次', 409)
  }

  /** Nobody hands in anything any more, and what has come is kept no longer. Some may still wait for an answer. */
  close(id: number) {
    const text = `“${this.records.get(id)?.title ?? '收简历的链接'}”已经停用，您交去的那一份不再保存。还在等老师回复的，请问问现在交给谁。`
    const handedIn = this.handedIn.find({ shareLinkId: id })
    handedIn.forEach(one => this.forget(one.id))
    new Set(handedIn.map(({ userId }) => userId))
      .forEach(userId => this.services.messages.notify(userId, '老师不再收简历了', text))
    this.records.remove({ id })
  }

  /** Whoever leaves takes back what they have handed in, and collects no more. */
  erase({ id: userId }: { id: number }) {
    this.records.find({ userId }).forEach(({ id }) => this.close(id))
    this.handedIn.find({ userId }).forEach(({ id }) => this.forget(id))
  }

  /** The mail to the teacher says all that was filled in: we keep it no longer than the resume. */
  private forget(id: number) {
    this.handedIn.find({ id }).forEach(({ url, userId }) => {
      this.services.outbox.forget(url, { id: userId })
      this.services.files.remove({ url })
    })
    this.services.deadlines.clear('handedInResume', id)
    this.handedIn.remove({ id })
  }
}
