import type { ResumeRecord, ServiceItem, ServiceResult, ShownResult, User } from '@domain/records'
import type { Provides, Services } from '..'
import { truncateText } from '@domain/excerpts'
import { tutorNote } from '@domain/resumes/fileName'
import { escapeHtml } from '@domain/richText'
import { agreedEnd, daysToConfirm, isLetter, isMeeting, isQuestion, isResume, needsStaff, resultName } from '@domain/tutors/items'
import { itemStates, unfinished } from '@domain/tutors/itemStates'
import { standardIds } from '@domain/tutors/serviceIds'
import { serviceKinds } from '@domain/tutors/services'
import { Refusal } from '../../refusals'
import { pick } from '../resumes/mergeCorrections'

declare module '..' {
  interface Services { revisions: Revisions }
}

export const provides: Provides = {
  revisions: services => new Revisions(services),
}

/** Revised resumes and letters. The tutor edits a working copy, and each delivered version is kept unchanged. */
export class Revisions {
  constructor(private services: Pick<Services, 'advice' | 'coverLetters' | 'resumes' | 'store' | 'tutorWork'>) {}

  /** The delivered versions of a service, the latest first. */
  of({ id }: ServiceItem) {
    return this.services.tutorWork.results.find({ serviceItemId: id }, { latestFirst: true })
  }

  /** The tutor's working copy of the resume. It starts with the latest version. */
  draft(item: ServiceItem, tutor: User) {
    if (!isResume(item) || item.serviceStatus !== itemStates.underway)
      throw new Refusal('现在不能修改这份简历')
    const existing = this.drafts(item)[0]
    if (existing)
      return existing
    const source = this.services.resumes.records.get(item.tutorSubmitCvId || item.submitCvId)
    if (!source)
      throw new Refusal('学员没有提交简历，请先与学员联系')
    return this.services.resumes.copy(
      { ...source, userId: tutor.id },
      { ifOnline: 0, delFlag: 1, serviceItemId: item.id },
      this.services.resumes.shown(source),
    )
  }

  /** Whether the tutor hasn't begun to revise the resume. */
  isUntouched(item: ServiceItem) {
    return isResume(item) && !this.drafts(item).length && !this.of(item).length
  }

  private drafts({ id }: ServiceItem) {
    return this.services.resumes.records.find({ serviceItemId: id, delFlag: 1 })
  }

  /** Delivers the working copy as it is now, or a text. */
  deliver(item: ServiceItem, { text, remark }: { text: string, remark: string }) {
    // A meeting's summary can also be delivered after the buyer has confirmed the meeting.
    const isOver = item.serviceStatus >= itemStates.done
    if (item.serviceStatus !== itemStates.underway && !(isMeeting(item) && isOver))
      throw new Refusal('现在不能交付')
    const [draft] = isResume(item) && !text ? this.drafts(item) : []
    if (!draft && !text)
      throw new Refusal(isResume(item) ? '请先修改简历' : '请填写要交给学员的内容')
    const resumeId = draft ? this.services.resumes.copy({ ...draft, userId: item.userId }, { delFlag: 0 }).id : 0
    this.services.tutorWork.results.insert({
      serviceItemId: item.id,
      resumeId,
      text,
      remarks: remark ? [{ text: remark }] : [],
    })
    const value = String(this.services.tutorWork.results.count({ serviceItemId: item.id }))
    const latest = resumeId ? { tutorSubmitCvId: resumeId } : { tutorSendEmail: text }
    this.services.tutorWork.change(item, latest, { what: 'delivered', by: 'tutor', value, note: remark })
    const page = `/pages/service/user/serviceInfo?serviceId=${item.id}`
    this.services.tutorWork.notify(item, 'buyer', `导师交付了${resultName(item)}`, item.serviceName, page)
  }

  /**
   * The buyer asks for changes, or says that the service isn't done. The tutor continues, or the staff decide if
   * everything that was paid for is used up.
   */
  returnResult(item: ServiceItem, note: string) {
    if (item.objection)
      throw new Refusal('平台正在处理，请等待答复')
    const isOver = item.serviceStatus === itemStates.done
    if (isQuestion(item) || (!isOver && !(item.serviceStatus === itemStates.underway && this.of(item).length)))
      throw new Refusal(unfinished.includes(item.serviceStatus) ? '导师交付后才能提出意见' : '服务状态已更新，请返回后重新进入')
    if (!note)
      throw new Refusal('请填写你的意见')
    if (isOver)
      this.services.tutorWork.stopAutoConfirm(item)
    if (needsStaff(item)) {
      this.objectTo(item, note)
      return
    }
    const step = { what: 'returned', by: 'buyer', note } as const
    const returned = isOver
      ? this.services.tutorWork.changeState(item, itemStates.underway, 'buyer', {}, step)
      : this.services.tutorWork.change(item, {}, step)
    this.services.tutorWork.notify(returned, 'tutor', isMeeting(item) ? '学员认为服务还没有完成' : '学员对修改稿提出意见', truncateText(note, 50))
  }

  private objectTo(item: ServiceItem, note: string) {
    const changed = this.services.tutorWork.change(item, { objection: note }, { what: 'objected', by: 'buyer', note })
    this.services.tutorWork.notify(changed, 'tutor', '服务交给平台处理', `${item.serviceName}：${truncateText(note, 50)}`)
  }

  /**
   * The buyer closes their account. If nothing was delivered, or an appointment is still to come, the staff decide what
   * the tutor gets. Otherwise a message tells the tutor to finish the service.
   */
  buyerLeft({ id: userId }: { id: number }) {
    const items = this.services.tutorWork.records.find({ userId, serviceStatus: itemStates.underway })
    for (const item of items.filter(item => !isQuestion(item) && !item.objection)) {
      if (this.of(item).length && agreedEnd(item) <= this.services.store.now().getTime())
        this.services.tutorWork.notify(item, 'tutor', '学员注销了账号', `${item.serviceName}：不用再等学员答复，请点“完成服务”，${daysToConfirm}天后费用转给您`)
      else
        this.objectTo(item, '学员注销了账号')
    }
  }

  /** During several weeks of coaching the buyer can hand in another resume. The tutor gets a snapshot of it. */
  handIn(items: ServiceItem[], { id, userId }: ResumeRecord) {
    const open = items.filter(({ serviceStatus }) => serviceStatus < itemStates.done)
    if (!open.length)
      throw new Refusal(items.length ? '服务已完成，不能更换简历' : '内容不存在或已删除', items.length ? 1 : 404)
    const submitCvId = this.services.tutorWork.takeSnapshot(id, { id: userId })
    for (const item of open) {
      this.services.tutorWork.change(item, { userSubmitCvId: id, submitCvId })
      this.services.tutorWork.notify(item, 'tutor', '学员交来一份简历', item.serviceName)
    }
  }

  /** A resume that belongs to a service, for its buyer and its tutor. Several tutors can have the same snapshot. */
  resume(id: unknown, user: User) {
    const resume = this.services.resumes.records.get(id)
    const items = resume ? this.services.tutorWork.records.find({ submitCvId: resume.id }) : []
    const result = resume && this.services.tutorWork.results.first({ resumeId: resume.id })
    const visible = items.find(item =>
      item.userId === user.id || this.services.tutorWork.tutorOf(item).userId === user.id)
    this.services.tutorWork.of(visible?.id ?? result?.serviceItemId, user)
    return resume!
  }

  /** A delivered version, as the list of versions shows it. */
  shown = ({ id, resumeId, gmtCreate, text, remarks }: ServiceResult): ShownResult =>
    ({ id: resumeId || id, gmtCreate, text, remarks })

  /** Saves a version as the buyer's own resume. The limit of resumes doesn't apply, because it was paid for. */
  saveResume(id: unknown, user: User) {
    const resume = this.services.resumes.records.get(id)
    const result = resume && this.services.tutorWork.results.first({ resumeId: resume.id })
    const { item } = this.services.tutorWork.of(result?.serviceItemId, user, 'buyer')
    const { resumes } = this.services
    if (resumes.records.get(result!.keptId)?.delFlag)
      return
    const copy = resumes.copy(resume!, { delFlag: 1, resumeName: `${resume!.resumeName}${tutorNote}` })
    if (resumes.findOwned(item.userSubmitCvId, user)) {
      // Updates the contact details, which are from the time of the order, unless the tutor has edited them.
      const [own, snapshot, current] = [copy.id, item.submitCvId, item.userSubmitCvId].map(id => resumes.basic(id))
      const unedited = (['phone', 'email'] as const).filter(field => own[field] === snapshot[field])
      resumes.basics.update(own.id, pick(current, unedited))
    }
    this.services.advice.check(copy)
    this.rememberCopy(result!, copy)
  }

  /**
   * Saves a delivered letter among the buyer's cover letters. It doesn't become the buyer's default letter, because it
   * was written for one job.
   */
  saveLetter({ tutorSendEmail, serviceFixedId }: Pick<ServiceItem, 'tutorSendEmail' | 'serviceFixedId'>, user: User) {
    const items = this.services.tutorWork.records.find({ userId: user.id, serviceFixedId }).filter(isLetter)
    const result = items.flatMap(item => this.of(item)).find(({ text }) => text && text === tutorSendEmail)
    if (!result)
      throw new Refusal('内容不存在或已删除', 404)
    if (this.services.coverLetters.records.get(result.keptId))
      return
    this.rememberCopy(result, this.services.coverLetters.records.insert({
      userId: user.id,
      lang: serviceFixedId === standardIds.englishLetter ? 1 : 0,
      emailTitle: `${serviceKinds[serviceFixedId]}${tutorNote}`,
      emailBody: result.text.split(/\n+/).map(line => `<p>${escapeHtml(line)}</p>`).join(''),
      ifDefault: 0,
    }))
  }

  private rememberCopy({ id }: ServiceResult, { id: keptId }: { id: number }) {
    this.services.tutorWork.results.update(id, { keptId })
  }
}
