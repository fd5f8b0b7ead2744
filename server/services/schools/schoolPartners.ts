/*
 * Takes a school employee from application to partner and back. `apply` stores the data, `sign`
 * adds a signature and a printed agreement, and the staff then `accept` or `refuse`; `end` undoes
 * an acceptance. `signUrl` carries the state between these steps: while it is filled, neither a
 * new application nor another signature is taken, and `refuse` and `end` empty it to open the way
 * again. Accepting also creates a resume link and a gift, whose ids the partner record keeps so
 * that `end` can find them.
 */
import type { User } from '@domain/records'
import type { PartnerApplication, SchoolPartner } from '@domain/schools/partners'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { agreement } from '@domain/agreements'
import { dottedDate, formatDate } from '@domain/dates'
import { firstError } from '@domain/forms'
import { operator } from '@domain/operator'
import { escapeHtml } from '@domain/richText'
import { asTeacher } from '@domain/schools/links'
import { partnerFields, partnerStates, withDepartment } from '@domain/schools/partners'
import { userKey } from '../../http/caller'
import { Refusal, refuseIf, requireOwn } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    schoolPartner: SchoolPartner
  }
}
declare module '..' {
  interface Services { schoolPartners: SchoolPartners }
}

export const provides: Provides = {
  schoolPartners: services => new SchoolPartners(services),
}

/** The gift that each new partner can pass on. */
const firstGift = { days: 15, places: 50 }

/** Partnerships with school employees: they apply, sign an agreement, and are accepted by the staff. */
export class SchoolPartners {
  readonly records: Records<SchoolPartner>

  constructor(private services: Pick<Services, 'files' | 'printer' | 'resumeLinks' | 'schoolGifts' | 'store'>) {
    const { store } = services
    this.records = store.records('schoolPartner')
  }

  of({ id: userId }: { id: number }) {
    return this.records.first({ userId })
  }

  apply(user: User, application: PartnerApplication) {
    // An application that isn't signed yet can still be sent again with other data.
    if (this.of(user)?.signUrl)
      throw new Refusal('申请已经提交，请等待审核', 409)
    refuseIf(firstError(partnerFields, withDepartment(application)))
    if (!this.services.files.find(application.certificate, user))
      throw new Refusal('工作证明不存在，请重新上传')
    // The full record starts with an empty `signUrl`, which `sign` needs to go ahead, and with 0
    // for the link and gift that don't exist yet.
    return this.records.put({ userId: user.id }, application, {
      ...application,
      signUrl: '',
      status: partnerStates.notAccepted,
      reason: '',
      contractUrl: '',
      shareLinkId: 0,
      memberId: 0,
    })
  }

  async sign(user: User, id: number, signUrl: string) {
    const { name, school, department, signUrl: earlierSignature } = requireOwn(this.records.get(id), user)
    // The client may send the signature again if it didn't receive the response. The first signature is final.
    if (earlierSignature)
      return
    const picture = this.services.files.signature(signUrl, user)
    const { company, cooperationPhone, cooperationEmail } = operator
    const gmtSign = formatDate(this.services.store.now())
    // These values come from the application and go into the agreement's HTML, so markup
    // characters in them must be escaped.
    const person = {
      name: escapeHtml(name),
      school: escapeHtml(school),
      department: escapeHtml(department),
      date: dottedDate(gmtSign),
    }
    const { title, html } = agreement('partner', { company, cooperationPhone, cooperationEmail, ...person })
    const pdf = await this.services.printer.document(
      title,
      `<h1>${title}</h1>${html}<div class="signature"><p>乙方签名：<img src="${picture}" alt="签名"></p></div>`,
      userKey(user),
    )
    const { url: contractUrl } = this.services.files.save(pdf, `${title}.pdf`, user)
    // Written only once the contract is printed and saved. If either fails, `signUrl` stays empty
    // and the user can sign again.
    this.records.update(id, { signUrl, gmtSign, contractUrl, reason: '' })
  }

  /** Accepts a partner, and creates their links for collecting resumes and giving memberships. */
  accept(id: number) {
    const { userId, name, school, email } = this.records.get(id)!
    // The school is matched by its exact name; without a match the link gets school 0.
    const schoolId = this.services.store.records('partnerSchool').first({ schoolName: school })?.id ?? 0
    const optionalFields = {
      schoolName: 0,
      studentId: 0,
      className: 1,
      startYear: 0,
      industryTarget: 0,
      jobAddress: 0,
      customInfo: 0,
    } as const
    // As this isn't homework, `handIn` checks neither school nor class and lets a student submit
    // repeatedly. Resumes are mailed to `mailbox`, the partner's address, whereas `email: 1` is
    // one of the field flags.
    const link = this.services.resumeLinks.records.insert({
      title: `${asTeacher(name)}收简历`,
      description: '交给老师看看，改好再投。',
      ifHomework: 0,
      classNames: [],
      schoolId,
      school,
      userName: name,
      userId,
      mailbox: email,
      customTitle: '',
      name: 1,
      phone: 1,
      email: 1,
      profession: 1,
      jobTarget: 1,
      ...optionalFields,
    })
    // `firstGift` supplies `days` and `places`, so the gift is for 15 days and 50 places, and the
    // title names the same 15 days.
    const gift = this.services.schoolGifts.offer({ id: userId }, school, {
      ...firstGift,
      title: `${school}送你${firstGift.days}天简历会员`,
      text: '输入手机号领取，今天就能改简历。',
    })
    // `memberId` holds the id of the gift's activity, not of the gift itself; `end` relies on this
    // when it removes the gift.
    return this.records.update(id, { status: partnerStates.accepted, shareLinkId: link.id, memberId: gift.activityId })
  }

  /** Ends a partnership and closes both links. Students keep the memberships that they have claimed. */
  end({ id, shareLinkId, memberId: activityId }: SchoolPartner) {
    // This also deletes the resumes handed in through the link and notifies their students.
    this.services.resumeLinks.close(shareLinkId)
    // Only the gift record goes, so `find` no longer resolves its link. The activity stays.
    this.services.schoolGifts.records.remove({ activityId })
    this.records.update(id, { signUrl: '', status: partnerStates.notAccepted, shareLinkId: 0, memberId: 0 })
  }

  /**
   * Clearing the signature lets the user apply or sign again. The status isn't touched, and an
   * empty reason is replaced by a general one.
   */
  refuse(id: number, reason: string) {
    return this.records.update(id, { signUrl: '', contractUrl: '', reason: reason || '资料不符合要求。' })
  }
}
