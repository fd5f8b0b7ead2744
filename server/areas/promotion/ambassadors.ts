/*
 * Carries ambassadors from application to the end of their term. Users apply here, the staff
 * accept or refuse them in a desk queue, and the roles list lets the staff end a term early.
 * During a term, ambassadors can see their remaining days and rewards, take a membership and order
 * a certificate. Most of the rules live in the `ambassadors` service, which the handlers call
 * before they answer or send messages. Posters are open to guests and identify the inviter by the
 * public id in the query.
 */
import type { Area } from '../../api'
import { addDays, addMonths, dottedDate, formatDate, oneDay, parseLongDate } from '@domain/dates'
import { ambassadorFields, ambassadorStates, certificateDays, certificateName, directions, termMonths } from '@domain/promotion/ambassadors'
import { campPosters, invitationPosterId } from '@domain/promotion/items'
import { Refusal } from '../../refusals'
import { referenceNumber } from '../../services/money/numbers'
import { shownName } from '../../services/people/names'
import { campPoster, invitationPoster } from '../../services/promotion/posters'
import { publicPageOf } from '../../services/resumes/sharedResumes'
import { notEmpty, Since } from '../../store'

/** Ambassadors: their application, term, invitations and certificate. */
export const ambassadorsArea: Area = ({ get, post, put, waiting }, services) => {
  const { ambassadors, camps, desk, earnings, files, messages, now, printer, resumes, roles, store, users } = services

  post('app/user/checkUserIsSchoolPartner', ({ user }) => ({ ifSchoolPartner: !!ambassadors.of(user) }))
  post('app/user/applicationambassador/getAmbassadorState', ({ user }) => ({ maxState: ambassadors.state(user) }))
  post('app/user/applicationambassador/info', ({ user }) => {
    const application = ambassadors.application(user)
    // `applyId` repeats the id of the record under the name that this answer uses. Users who never
    // applied get null.
    return { info: application ? { ...application, applyId: application.id } : null }
  })
  // The inviter is taken out of the form and passed separately. The update below passes no
  // inviter, but otherwise applies in the same way.
  post('app/user/applicationambassador/save', ({ user, body: { inviteUserId, ...form } }) =>
    void ambassadors.apply(user, form, inviteUserId))
  put('app/user/applicationambassador/update', ({ user, body }) => void ambassadors.apply(user, body))

  post('app/user/applicationambassador/getRemainderTime', ({ user }) => {
    const { gmtEnd, ifMemberReceive, level } = ambassadors.currentOrThrow(user)
    const midnight = (date: string) => parseLongDate(`${date} 00:00:00`)
    // Both dates are taken at midnight, so the time of day doesn't count: from the 7th to an end
    // on the 10th is 3 days, and the last day itself gives 0. Rounding absorbs a day that is an
    // hour shorter or longer because of a clock change.
    const remainderDay = Math.round((midnight(gmtEnd) - midnight(formatDate(now()))) / oneDay)
    const [rebateAmount, withdrawalAmount] = [earnings.rewards(user), earnings.paidOut(user)]
    return { entity: { remainderDay, rebateAmount, withdrawalAmount, gmtEnd, ifMemberReceive, level } }
  })
  for (const path of ['app/user/createAmbassadorShareCodeById', 'app/user/createDistributionCode'] as const)
    get(path, ({ user }) => ({ userId: user.id, userDesId: user.userDesId, nickName: shownName(user) }))
  get('app/user/getRegUserListById', ({ user }) => {
    // Called only for its check: without a current term it throws, and the ranking isn't shown.
    ambassadors.currentOrThrow(user)
    return { list: ambassadors.ranking() }
  })
  post('app/user/updateUserMember', ({ user }) => void ambassadors.takeMembership(user))

  /**
   * Orders the certificate for a term. At the beginning of a new term, ambassadors can still order the certificate for
   * the previous one. They enter their postal address later, as for other goods.
   */
  post('app/user/applicationambassador/certificate', ({ user }) => {
    const { name, gmtStart, gmtEnd, level } = ambassadors.currentOrThrow(user)
    // The first day on which the certificate for a term can be ordered. If `certificateDays` were
    // 30, a term that ends on 2026-06-15 would open on 2026-05-16.
    const sinceOf = (end: string) => formatDate(addDays(new Date(end), -certificateDays))
    // The current term comes first, so that it wins once its certificate can be ordered. Only from
    // level 2 on is there a previous term, which ended `termMonths` earlier. With terms of 6
    // months and 30 certificate days, an end on 2026-06-15 also gives 2025-12-15: on 2026-01-10
    // the previous term is chosen, on 2026-05-20 the current one.
    const ends = [gmtEnd, ...level > 1 ? [formatDate(addMonths(new Date(gmtEnd), -termMonths))] : []]
    const end = ends.find(end => sinceOf(end) <= formatDate(now()))
    if (!end)
      throw new Refusal(`任期最后${certificateDays}天可以领取证书`)
    const exchanges = store.records('giftExchange')
    // The gift is found by its name, so the store must contain a gift pack called
    // `certificateName`, or this line throws.
    const mallId = store.records('giftPack').first({ giftName: certificateName })!.id
    // Makes the request repeatable: an order placed since the certificate became available is
    // returned instead of adding a second one. Older orders belong to earlier terms and don't
    // count.
    const ordered = exchanges.first({ userId: user.id, mallId, gmtCreate: new Since(sinceOf(end)) })
    if (ordered)
      return { id: ordered.id, mallId }
    const code = `${name}，${dottedDate(gmtStart)}至${dottedDate(end)}`
    const order = exchanges.insert({ userId: user.id, mallId, spend: 0, code, orderId: '', address: '', gmtSend: '' })
    // The order number is derived from the stored order, so the record is inserted with an empty
    // `orderId` first and completed here.
    return { id: exchanges.update(order.id, { orderId: referenceNumber(order) }).id, mallId }
  })

  /** The poster for an invitation, or for a camp that the ambassador recommends. */
  waiting.guest.get('app/activity/distributioncategory/getDistributionBg', async ({ query: { id, userDesId }, site, caller }) => {
    const user = users.by({ userDesId })
    if (!user)
      throw new Refusal('邀请人不存在', 404)
    // `id` comes from the query. Without the check for own keys, a name that objects inherit, such
    // as `toString`, would pass as a camp.
    const camp = Object.hasOwn(campPosters, id) ? campPosters[id as keyof typeof campPosters] : undefined
    const campRecord = camp && camps.records.first({ projectName: camp.projectName })
    // A camp needs both a poster and a record with the same project name. Only the invitation
    // poster does without them.
    if (id !== invitationPosterId && !campRecord)
      throw new Refusal('活动不存在或已结束', 404)
    // The two links name the inviter differently: camp pages get the numeric `id`, the invitation
    // page gets `userDesId`.
    const shareUrl = camp && campRecord
      ? `${site}/pages/project/index?projectId=${campRecord.id}&projectType=camp&userId=${user.id}&shareLinkId=${user.id}`
      : `${site}/pages/school-friend/shareFriendAmbassador?userId=${user.userDesId}`
    const drawing = camp && campRecord
      ? campPoster(camp, campRecord.subtitle, shareUrl)
      : invitationPoster(shownName(user), shareUrl)
    return { url: files.storeTemporary(await printer.drawing(drawing, caller), 'poster.png').url, entity: { shareUrl } }
  })

  const { submitted } = ambassadorStates
  desk.queues.push({
    title: '校园大使申请',
    waiting: (byId, limit) => ambassadors.records.find({ state: submitted, ...byId }, limit).map((application) => {
      // `selectDirection` counts from 1, so 1 is the first entry of `directions`.
      const { id, name, school, selectDirection, resumeId, resumeUrl, resumeName } = application
      const resume = `${resumeName} ${resumeUrl ? `/file/images/${resumeUrl}` : publicPageOf(resumes.records.get(resumeId))}`
      // Replaces the stored numbers by readable text under the same field names, so that the loop
      // over `ambassadorFields` needs no special cases. An uploaded resume takes precedence over
      // one made here.
      const values = { ...application, direction: directions[selectDirection - 1], resumeId: resume }
      // Labels that are whole sentences need no colon.
      const details = ambassadorFields
        .map(({ field, label }) => `${label}${/[？。]$/.test(label) ? '' : '：'}${values[field as 'name']}`)
        .join('\n')
      // The staff see when the current term ends. If it isn't renewed in time, invitation links stop working.
      const term = ambassadors.of({ id: application.userId })
      return { id, title: `${name} · ${school}${term ? `，这一期到${dottedDate(term.gmtEnd)}为止` : ''}`, details }
    }),
    choices: ['通过', '不通过'],
    decide(id, choice, reason) {
      if (choice === '通过') {
        // The state changes before the message is sent, so if `accept` throws, nobody is told that
        // they have become an ambassador.
        const { userId, gmtEnd } = ambassadors.accept(id)
        return messages.notify(userId, '您已成为校园大使', `任期到${dottedDate(gmtEnd)}。大使中心里有一份会员，记得领取。`, '/pages/school-friend/inviteList')
      }
      const { userId } = ambassadors.refuse(id, reason)
      messages.notify(userId, '校园大使申请未通过', `修改以后可以再次申请。${reason}`, '/pages/school-friend/applyRefuse')
    },
  })

  roles.list({
    title: '校园大使',
    // The search by user also finds former ambassadors, who may ask for their certificate.
    holders: (filter, limit) =>
      ambassadors.records.find({ gmtEnd: filter.userId ? notEmpty : new Since(formatDate(now())), ...filter }, limit),
    nameOf: ({ name, school, gmtStart, gmtEnd }) => `${name} · ${school}，${dottedDate(gmtStart)}至${dottedDate(gmtEnd)}`,
    choice: '结束任期',
    // The text promises that unsettled rewards stay with the user, so ending a term must not
    // cancel them.
    end(ambassador) {
      ambassadors.end(ambassador)
      const text = '没结清的返利还是您的，解冻以后都能提现。'
      return { title: '校园大使任期已结束', text, page: '/pages/user/purse/purseIndex' }
    },
  })
}
