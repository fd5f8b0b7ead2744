/*
 * Answers the requests of buyers and tutors about paid tutor services: calendars, appointments,
 * evaluations, revised documents and chat consultations, plus the staff's rulings on objections.
 * The usual path of a request is to turn the id and the user into an item with tutorWork.of,
 * naming the side where the action belongs to one, and then to hand that item to the service that
 * does the work. The areas keep no records of their own; they meet through the shared services,
 * above all tutorWork. The objections area adds no endpoints but puts a queue on the staff's desk.
 */
import type { ProjectLesson } from '@domain/projects/workspace'
import type { ListedLesson, ListedServiceItem, ServiceItem } from '@domain/records'
import type { Area, Call } from '../../api'
import { truncateText } from '@domain/excerpts'
import { isOnlineLesson, phases } from '@domain/projects/workspace'
import { isCoaching, itemPage, lessonType, stepName } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'
import { Refusal, refuseIf } from '../../refusals'
import { evaluationPoster } from '../../services/posters'
import { notEmpty } from '../../store'

/** A project's lesson as an entry of the calendar, which also has meetings with tutors. */
function lessonTask({ id, address, startTime, endTime, ...lesson }: ProjectLesson): ListedLesson {
  // The address holds the platform for an online lesson and a place otherwise, so it fills either
  // livePlatform or address and leaves the other blank. Online gives orderServiceType 0, on site
  // gives 1.
  const online = isOnlineLesson(address)
  return {
    id,
    serviceType: lessonType,
    serviceStatus: lesson.ifEnd === phases.over ? itemStates.confirmed : itemStates.underway,
    serviceName: lesson.courseName,
    gmtReservation: lesson.classDate,
    reservationStart: startTime,
    reservationEnd: endTime,
    taskId: lesson.taskId,
    courseOutline: lesson.courseOutline,
    orderServiceType: online ? 0 : 1,
    livePlatform: online ? address : '',
    address: online ? '' : address,
    ifLecture: lesson.ifLecture,
    relateServiceId: 0,
    userOrderRelateInfoEntity: { userName: '' },
  }
}

/** The work on paid services, up to their evaluation. */
export const tutorWork: Area = ({ get, post, waiting }, services) => {
  const { appointments, evaluations, files, messages, printer, shownTutorOrders, tutors, tutorWork } = services

  for (const path of ['app/serviceorder/tutor/getTutorRelateServiceByServiceId/:id', 'app/serviceorder/tutor/getChatServiceInfoById/:id'] as const) {
    get(path, ({ user, params }) => {
      const { item } = tutorWork.of(params.id, user)
      // No side is named in the lookup above, because buyer and tutor read the same item through
      // these paths.
      return { userOrderRelateService: shownTutorOrders.item(item) }
    })
  }

  get('app/tutor/userserviceorder/tutorServiceList', ({ user, query }) => {
    // Tutors who have left and come back have two records.
    const tutorId = tutors.records.find({ userId: user.id }).map(({ id }) => id)
    // Strict comparison with 0, 1 and 2 turns any other value into undefined, which means no
    // filter by type. The next line must test for undefined and not for truthiness, or type 0
    // would list all types.
    const serviceType = ([0, 1, 2] as const).find(kind => kind === query.serviceType)
    const filter = { tutorId, ...serviceType !== undefined && { serviceType } }
    return { list: tutorWork.records.page(filter, query, { by: 'gmtCreate', show: item => shownTutorOrders.listed(item) }) }
  })
  get('app/serviceorder/tutor/userServiceWechatTaskList', ({ user, query }) => {
    // Entries of timed carry a start and are merged with lessons below; open ones go to the second
    // list, ordered by whose turn it is.
    const { timed, open, days } = appointments.tasks(user, query.chooseDate)
    const show = (item: ServiceItem) => shownTutorOrders.listed(item)
    // Services in which the next step is up to the other person (buyer or tutor) come last.
    const isOthersTurn = ({ turn, userId }: ListedServiceItem) => turn === (userId === user.id ? 'tutor' : 'buyer')
    // The whole schedule is needed, not just the chosen day, since dateList also marks the other
    // days with lessons. The Set there drops a day that has both a lesson and an appointment; the
    // dates are not sorted.
    const lessons = services.workspaces.schedule(user)
    const today = lessons.filter(({ classDate }) => classDate === query.chooseDate).map(lessonTask)
    return {
      userServiceOrderTaskList: [...timed.map(show), ...today]
        .sort((a, b) => a.reservationStart.localeCompare(b.reservationStart)),
      userServiceOrderTaskListOther: open.map(show).sort((a, b) => Number(isOthersTurn(a)) - Number(isOthersTurn(b))),
      dateList: [...new Set([...days, ...lessons.map(({ classDate }) => classDate)])],
    }
  })

  post('app/serviceorder/tutor/readOrder', ({ user, body }) => tutorWork.open(tutorWork.of(body.id, user, 'tutor').item))
  post('app/serviceorder/tutor/updateServiceStatus', ({ user, body }) => tutorWork.finish(tutorWork.of(body.id, user, 'tutor').item))
  // The void drops the result of confirm, so the reply carries none of it.
  post('app/serviceorder/user/updateConfirmOrderOver', ({ user, body }) => void tutorWork.confirm(tutorWork.of(body.id, user, 'buyer').item))

  post('app/serviceorder/tutor/invitationUserEvaluate', ({ user, body }) => {
    const { item } = tutorWork.of(body.id, user, 'tutor')
    if (item.serviceStatus !== itemStates.confirmed)
      throw new Refusal('学员确认完成后才能邀请评价')
    // The page address also serves as the key for finding earlier invitations, so the search and
    // the notification must use the same text. With no earlier invitation, every() on the empty
    // list is true and the message goes out.
    const page = `/pages/service/user/evaluate?serviceId=${item.id}`
    // Another invitation creates no message while the first one is unread.
    if (messages.records.find({ userId: item.userId, page }).every(({ ifRead }) => ifRead))
      tutorWork.notify(item, 'buyer', '导师邀请您评价', item.serviceName, page)
  })
  post('app/serviceorder/user/saveEvalute', ({ user, body: { relateServiceId, ...evaluation } }) =>
    tutorWork.evaluate(tutorWork.of(relateServiceId, user, 'buyer').item, user, evaluation))

  // Shared by the reply and the poster, which both need the tutor's side and an existing
  // evaluation; a missing one ends the request with a refusal.
  const findEvaluation = (id: unknown, user: { id: number }) => {
    const { item } = tutorWork.of(id, user, 'tutor')
    const evaluation = tutorWork.evaluationOf(item)
    if (!evaluation)
      throw new Refusal('学员还没有评价')
    return { item, evaluation }
  }
  post('app/serviceorder/tutor/replyEvaluation', ({ user, body: { id, reply } }) => {
    const { item, evaluation } = findEvaluation(id, user)
    if (!reply)
      throw new Refusal('请填写回复')
    evaluations.records.updateQuietly(evaluation, { reply })
    // The evaluation keeps the full reply; just the message is cut by truncateText with a limit of
    // 50.
    tutorWork.notify(item, 'buyer', '导师回复了您的评价', truncateText(reply, 50))
    tutorWork.refreshPages(item)
  })
  waiting.get('app/serviceorder/tutor/getMyEvaluationShareByServiceId', async ({ user, caller, site, query }) => {
    const { item, evaluation } = findEvaluation(query.serviceId, user)
    // An evaluation can exist with an empty userEvaluation. It is refused here, before the poster
    // is drawn.
    refuseIf(evaluation.userEvaluation ? undefined : '这条评价已下架')
    // This link goes into the poster and is returned as well, so both lead to the same tutor page.
    // It carries the tutor's record id and the id of the user who shares.
    const address = `${site}/pages/tutor/tutorDetails?tutorId=${item.tutorId}&userId=${user.id}`
    const drawn = await printer.drawing(
      evaluationPoster(evaluations.shown(evaluation), tutors.shown(tutorWork.tutorOf(item)), address),
      caller,
    )
    return { address, tutorEvaluation: { sharePosterImg: files.storeTemporary(drawn, 'evaluation.png', user).url } }
  })

  for (const path of ['tutor/userorderrelateservice/v2/updateServiceTime', 'tutor/userorderrelateservice/updateServiceTime'] as const) {
    // Either side may send a time; the side found by the lookup, not the path, tells book who is
    // asking. The rest of the body is passed on as the time.
    post(path, ({ user, body: { id, ...time } }) => {
      const { item, side } = tutorWork.of(id, user)
      appointments.book(item, side, time)
    })
  }
  post('tutor/userorderrelateservice/confirmServiceTime', ({ user, body: { id, ...seen } }) =>
    appointments.confirmTime(tutorWork.of(id, user, 'tutor').item, seen))
}

/** If a buyer and a tutor disagree, the staff decide who gets the money. */
export const tutorObjections: Area = (_, { desk, messages, orderRefunds, shownOrders, tutorSales, tutorWork }) => {
  // The keys are both the labels offered to the staff and the lookup for the refund: 0.5 returns
  // half, 1 everything. A choice without an entry here means the tutor is paid, so a new refund
  // option needs just a new entry.
  const shares: Record<string, number> = { 退一半: 0.5, 全部退款: 1 }
  desk.queues.push({
    title: '导师服务的异议',
    // byId is spread into the filter, so the same function serves the whole queue and the lookup
    // of one entry.
    waiting: (byId, limit) => tutorWork.records.find({ objection: notEmpty, ...byId }, limit).map((item) => {
      // Relies on a sale existing for the item's order; without one, reading customer throws and
      // the queue can't be listed.
      const { userName, userPhone } = tutorSales.records.get(item.orderId)!.customer
      return {
        id: item.id,
        title: `${item.serviceName}（${item.extent}）：${userName || userPhone}`,
        details: [
          shownOrders.summary(tutorWork.billOf(item)),
          `学员${userPhone}，导师${tutorWork.tutorOf(item).tutorNameEn}`,
          ...item.steps.map(step => [step.gmt.slice(5, 16), stepName(step), step.note].filter(Boolean).join(' ')),
        ].join('\n'),
      }
    }),
    choices: ['付给导师', ...Object.keys(shares)],
    remark: '理由，双方都会看到',
    ifFinal: true,
    decide(id, choice, reason) {
      const item = tutorWork.records.get(id)!
      if (choice in shares) {
        // The refund goes against the item's own bill, not the whole order. The return matters:
        // without it the item would also be closed by the staff and the buyer told that the
        // service is complete.
        orderRefunds.refundPart(tutorWork.billOf(item), { share: shares[choice], name: item.serviceName, reason })
        return
      }
      tutorWork.close(item, 'staff', reason)
      // An empty reason adds nothing, not even the colon; otherwise the text reads as the service
      // name, a colon and the reason.
      messages.notify(item.userId, '平台已确认服务完成', `${item.serviceName}${reason && `：${reason}`}`, itemPage('buyer', item))
    },
  })
}

/** Revised resumes and letters. */
export const tutorRevisions: Area = ({ get, post }, { resumes, revisions, tutorWork }) => {
  get('tutorcv/getResumeInfo/:id', ({ user, params }) => ({ resume: resumes.shown(revisions.resume(params.id, user)) }))
  get('tutorcv/cvbasic/getCvBasicInfoByResumeId/:id', ({ user, params }) => ({ cvBasicEntity: resumes.basic(revisions.resume(params.id, user).id) }))
  post('tutorcv/getHistoryCvSubmit', ({ user, body: { orderId, serviceId: serviceFixedId, relateServiceId } }) => {
    // Clients may send the item's id or, failing that, its order and fixed service. The search by
    // order ignores who is asking, so its result still has to go through tutorWork.of with the
    // user.
    const id = relateServiceId || tutorWork.records.first({ orderId, serviceFixedId })?.id
    return { toturCvEntityList: revisions.of(tutorWork.of(id, user).item).map(revisions.shown) }
  })

  post('app/serviceorder/tutor/reviseCv', ({ user, body }) => ({ cvId: revisions.draft(tutorWork.of(body.id, user, 'tutor').item, user).id }))
  post('app/serviceorder/tutor/deliver', ({ user, body }) => revisions.deliver(tutorWork.of(body.id, user, 'tutor').item, body))
  post('app/serviceorder/user/returnResult', ({ user, body }) => revisions.returnResult(tutorWork.of(body.id, user, 'buyer').item, body.note))

  post('app/tutor/userserviceorder/v2/updateRelateSubmitCv', ({ user, body }) => {
    // Here body.id is an order's id, not an item's. The filter on userId leaves an empty list for
    // someone else's order, and one resume is handed in for all coaching items of the order
    // together.
    const items = tutorWork.records.find({ orderId: body.id, userId: user.id }).filter(isCoaching)
    revisions.handIn(items, resumes.owned(body.submitCvId, user))
  })

  // One handler is registered for GET and POST alike, so a GET on this path also saves.
  const saveResume = ({ user, params }: Call<'app/tutor/userserviceorder/sendTutorCvToMyCvList/:id'>) => revisions.saveResume(params.id, user)
  get('app/tutor/userserviceorder/sendTutorCvToMyCvList/:id', saveResume)
  post('app/tutor/userserviceorder/sendTutorCvToMyCvList/:id', saveResume)
  post('tutor/userserviceorder/v2/sendTutorEmailToMyEmailList', ({ user, body }) => revisions.saveLetter(body, user))
}

/** Consultations by text: a buyer asks the tutor questions in a chat. */
export const tutorConsultations: Area = ({ get, post }, { consultations, tutorWork }) => {
  const accept = ({ user, params }: Call<'app/serviceorder/tutor/startAnswerChatService/:id'>) =>
    consultations.accept(tutorWork.of(params.id, user, 'tutor').item)
  const refuse = ({ user, body }: Call<'app/serviceorder/tutor/rejectAnswerChatService'>) =>
    consultations.refuse(tutorWork.of(body.id, user, 'tutor').item, body.refuseReason)
  // Ending a consultation is up to the buyer, although the path says tutor. Closing goes through
  // tutorWork, as with the staff's ruling, but with 'buyer' as the one who closes.
  const end = ({ user, body }: Call<'app/serviceorder/tutor/endChatService'>) => void tutorWork.close(tutorWork.of(body.id, user, 'buyer').item, 'buyer')
  // These three actions answer to both GET and POST with the same handlers, so their inputs must
  // be read the same way for either method.
  for (const ask of [get, post]) {
    ask('app/serviceorder/tutor/startAnswerChatService/:id', accept)
    ask('app/serviceorder/tutor/rejectAnswerChatService', refuse)
    ask('app/serviceorder/tutor/endChatService', end)
  }
  // Just the addresses of the images are passed on, and the list must be present, even if empty,
  // for map to work.
  post('app/serviceorder/tutor/repalyChatServiceTutor', ({ user, body }) =>
    consultations.answer(tutorWork.of(body.id, user, 'tutor').item, body.answerQuestion, body.userOrderRelateImgEntityList.map(({ imgUrl }) => imgUrl)))

  for (const path of ['app/serviceorder/tutor/sendMessageToTutor', 'app/serviceorder/tutor/sendMessageToUser'] as const) {
    post(path, ({ user, body: { relateServiceId, sendContent, type } }) => {
      // The sender's side comes from the item and the user, so a message sent through either path
      // is attributed in the same way.
      const { item, side } = tutorWork.of(relateServiceId, user)
      consultations.send(item, side, sendContent, type)
    })
  }
  post('app/serviceorder/tutor/userReadChatMessageByRelateServiceId', ({ user, body }) =>
    consultations.read(tutorWork.of(body.relateServiceId, user).item, user))
}
