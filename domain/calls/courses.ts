/*
 * Declares the calls for browsing and collecting courses, playing their videos, recording study
 * progress and evaluating orders. The readers decide how strict a call is: a missing `segment`
 * becomes '' and a missing `flag` becomes 0, but a missing `playTime` or `userScore` refuses the
 * request.
 */
import type { All, ListPage } from '.'
import type { CourseInfo, EvaluatedOrder, ShownCourse, ShownEvaluation, ShownStudy } from '../records'
import { aliases, flag, get, id, number, oneOf, paging, post, text } from '.'

/**
 * Both order paths below share this one object. `inText` changes a call in place, so applying it
 * to one path would change the reply of the other too. The order's id comes from the path, hence
 * no fields.
 */
const evaluatedOrder = get().gives<{ onlineCourseOrder: EvaluatedOrder }>()

/**
 * `stuStatus` is compared as text and returned as the declared number, so '1' gives 1. Anything
 * else, including true or a missing value, is refused, although `number` would accept true as 1.
 */
const courseCalls = {
  'app/course/onlinecourseinfo/list': get({ ...paging, segment: text }).gives<{ list: ListPage<ShownCourse>, segments: string[] }>(),
  'course/onlinecourseinfo/getOnlineCourseListByTutorIdQueryPage': get({ ...paging, tutorId: id }).gives<{ list: ListPage<ShownCourse> }>(),
  'app/course/onlinecourseinfo/getRelatedCourseList': get({ courseId: id, segment: text }).gives<{ onlineCourseInfoList: ShownCourse[] }>(),
  'course/onlinecourseinfo/addClickNumById/:id': get(),
  ...aliases(
    ['app/course/onlinecourseinfo/info/:id', 'app/course/onlinecourseinfo/infoAfterLogin/:id'] as const,
    get().gives<{ onlineCourseInfo: CourseInfo }>(),
  ),
  'app/course/onlinecourseinfo/collectCourse': post({ courseId: id }).gives<{ msg: string, ifCollect: boolean }>(),
  'app/course/onlinecourseinfo/getMyCourseCollectByPage': get(paging).gives<{ list: ListPage<{ id: number, onlineCourseInfo: ShownCourse }> }>(),

  'aliyunVideo/getVideoPlayauthById': get({ videoId: id, small: flag }).gives<{ response: { playAuth: string, captions: string }, token?: string }>(),
  'app/course/onlinecourseinfo/saveVideoTimeV2': post({ courseId: id, lastDirectoryId: id, lastPlayTime: number, playTime: number }),
  'app/course/onlinecourseinfo/updateViewScheduleV2': post({ courseId: id, directoryId: id }),
  'app/course/onlinecourseinfo/getMyCourseStudyCenterListByPage': get({ ...paging, stuStatus: oneOf(0, 1) })
    .gives<{ list: ListPage<ShownStudy>, stuIngNum: number, stuOverNum: number, sumPlayTime: number }>(),

  'course/onlinecourseorderevaluation/list': get({ ...paging, courseId: id }).gives<{ list: ListPage<ShownEvaluation> }>(),
  'app/course/onlinecourseorder/getCourseInfoAndEvaluateByOrderId/:id': evaluatedOrder,
  'app/course/onlinecourseinfo/saveEvalute': post({ orderId: id, userScore: number, userEvaluation: text, ifAnonymous: flag }),

  // These calls are only used by clients outside this app.
  'app/course/onlinecourseinfo/getCourseMainInfo/:id': get().gives<{ onlineCourseInfo: ShownCourse }>(),
  'app/course/onlinecourseorder/getCourseInfoByOrderId/:id': evaluatedOrder,
  'app/common/checkIfShowIosPay': get().gives<{ ifShow: boolean }>(),
}
export default courseCalls

declare module '.' {
  interface Calls extends All<typeof courseCalls> {}
}
