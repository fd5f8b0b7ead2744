import type { All, ListPage } from '.'
import type { CvBasic, ListedLesson, ListedServiceItem, Resume, ShownResult, ShownServiceItem } from '../records'
import { aliases, flag, get, id, list, number, optional, paging, post, severalMethods, text, textUpTo } from '.'

const item = get().gives<{ userOrderRelateService: ShownServiceItem }>()
const message = { relateServiceId: id, sendContent: text, type: flag }
const time = { id, gmtReservation: textUpTo(10), reservationStart: textUpTo(5), note: textUpTo(100) }

/** Calls for work on paid services. An `id` is that of a service item, unless the comment or path says otherwise. */
const tutorWork = {
  ...aliases(
    [
      'app/serviceorder/tutor/getTutorRelateServiceByServiceId/:id',
      'app/serviceorder/tutor/getChatServiceInfoById/:id',
    ] as const,
    item,
  ),
  'app/tutor/userserviceorder/tutorServiceList': get({ ...paging, serviceType: optional(number) }).gives<{
    list: ListPage<ListedServiceItem>
  }>(),
  'app/serviceorder/tutor/userServiceWechatTaskList': get({ chooseDate: textUpTo(10) }).gives<{
    userServiceOrderTaskList: (ListedServiceItem | ListedLesson)[]
    userServiceOrderTaskListOther: ListedServiceItem[]
    dateList: string[]
  }>(),

  // Progress of a service
  'app/serviceorder/tutor/readOrder': post({ id }),
  'app/serviceorder/tutor/updateServiceStatus': post({ id }),
  'app/serviceorder/user/updateConfirmOrderOver': post({ id }),
  'app/serviceorder/tutor/invitationUserEvaluate': post({ id }),
  'app/serviceorder/user/saveEvalute': post({
    relateServiceId: id,
    userScore: number,
    userEvaluation: textUpTo(200),
    ifAnonymous: flag,
  }),
  'app/serviceorder/tutor/replyEvaluation': post({ id, reply: textUpTo(200) }),
  'app/serviceorder/tutor/getMyEvaluationShareByServiceId': get({ serviceId: id }).gives<{
    tutorEvaluation: { sharePosterImg: string }
    address: string
  }>(),
  ...aliases(
    ['tutor/userorderrelateservice/v2/updateServiceTime', 'tutor/userorderrelateservice/updateServiceTime'] as const,
    post(time),
  ),
  /** The request contains the meeting time that the tutor sees, as the buyer may have changed the time meanwhile. */
  'tutor/userorderrelateservice/confirmServiceTime': post({
    id,
    gmtReservation: optional(textUpTo(10)),
    reservationStart: optional(textUpTo(5)),
  }),

  // Resumes that tutors revise, and the versions that tutors deliver
  'tutorcv/getResumeInfo/:id': get().gives<{ resume: Resume }>(),
  'tutorcv/cvbasic/getCvBasicInfoByResumeId/:id': get().gives<{ cvBasicEntity: CvBasic }>(),
  /** `serviceId` is the kind of service, `relateServiceId` the id of the bought service. */
  'tutorcv/getHistoryCvSubmit': post({ orderId: id, serviceId: id, relateServiceId: id }).gives<{
    toturCvEntityList: ShownResult[]
  }>(),
  'app/serviceorder/tutor/reviseCv': post({ id }).gives<{ cvId: number }>(),
  'app/serviceorder/tutor/deliver': post({ id, text: textUpTo(5000), remark: text }),
  'app/serviceorder/user/returnResult': post({ id, note: text }),
  /** `id` is the id of the `OrderInfo`. */
  'app/tutor/userserviceorder/v2/updateRelateSubmitCv': post({ id, submitCvId: id }),
  /** `id` is the id of a version that the tutor delivered. */
  'app/tutor/userserviceorder/sendTutorCvToMyCvList/:id': severalMethods(),
  'tutor/userserviceorder/v2/sendTutorEmailToMyEmailList': post({ tutorSendEmail: textUpTo(5000), serviceFixedId: id }),

  // Questions that tutors answer in writing
  'app/serviceorder/tutor/startAnswerChatService/:id': severalMethods(),
  'app/serviceorder/tutor/rejectAnswerChatService': severalMethods({ id, refuseReason: textUpTo(50) }),
  'app/serviceorder/tutor/repalyChatServiceTutor': post({
    id,
    answerQuestion: textUpTo(300),
    userOrderRelateImgEntityList: list({ imgUrl: text }),
  }),
  'app/serviceorder/tutor/endChatService': severalMethods({ id }),
  ...aliases(
    ['app/serviceorder/tutor/sendMessageToTutor', 'app/serviceorder/tutor/sendMessageToUser'] as const,
    post(message),
  ),
  'app/serviceorder/tutor/userReadChatMessageByRelateServiceId': post({ relateServiceId: id }),
}
export default tutorWork

declare module '.' {
  interface Calls extends All<typeof tutorWork> {}
}
