/*
 * Serves the course catalogue, the playing of lessons with the progress of each user, and the sale
 * of courses with their evaluations. The three areas share the `courses` service: the sale gives
 * or takes back access under the id of an order, and the player asks the same service whether the
 * user may watch a lesson. Prices are converted to hundredths on the way to `sales`, and
 * evaluations of a course are kept under a key made from its id.
 */
import type { Area, GuestCall } from '../../api'
import { couponScopes } from '@domain/money/coupons'
import { orderTypes } from '@domain/money/orders'
import { Refusal, requireOwn } from '../../refusals'
import { tutorVouchers } from '../../services/money/coupons'
import { paginate } from '../../utils/pagination'

/** The catalogue, and the details of a course. */
export const catalogue: Area = ({ get, guest, post }, { courses }) => {
  // The segments come from all courses, not from the filtered ones, so the choice of filters stays
  // complete after one is picked.
  guest.get('app/course/onlinecourseinfo/list', ({ query }) => ({
    list: paginate(courses.filtered({ segment: query.segment }), query, courses.shown),
    segments: [...new Set(courses.records.find().map(({ segment }) => segment))],
  }))
  guest.get('course/onlinecourseinfo/getOnlineCourseListByTutorIdQueryPage', ({ query }) => ({
    list: paginate(courses.byTutor(query.tutorId), query, courses.shown),
  }))
  guest.get('app/course/onlinecourseinfo/getRelatedCourseList', ({ user, query: { courseId, segment } }) => ({
    onlineCourseInfoList: courses.related(user, courseId, segment),
  }))
  guest.get('course/onlinecourseinfo/addClickNumById/:id', ({ params }) => {
    const course = courses.get(params.id)
    // Counts every call, also repeated ones and those of guests.
    courses.records.updateQuietly(course, { clicks: course.clicks + 1 })
  })

  // Shared by the guest call and the one after login, so `user` may be missing.
  const courseDetails = ({ user, params }: GuestCall<'app/course/onlinecourseinfo/info/:id'>) => ({
    onlineCourseInfo: courses.details(courses.get(params.id), user),
  })
  guest.get('app/course/onlinecourseinfo/info/:id', courseDetails)
  get('app/course/onlinecourseinfo/infoAfterLogin/:id', courseDetails)
  get('app/course/onlinecourseinfo/getCourseMainInfo/:id', ({ params }) => ({ onlineCourseInfo: courses.shown(courses.get(params.id)) }))

  // One call serves both directions: collecting a course a second time removes it again.
  post('app/course/onlinecourseinfo/collectCourse', ({ user, body }) =>
    courses.collected.toggle(user, courses.get(body.courseId).id))
  get('app/course/onlinecourseinfo/getMyCourseCollectByPage', ({ user, query }) => ({
    list: paginate(courses.collected.of(user), query, id => ({ id, onlineCourseInfo: courses.shown(courses.get(id)) })),
  }))
}

/** The videos of a course, and the user's progress in watching them. */
export const studying: Area = ({ get, post, waiting, guest }, { courses, videos }) => {
  waiting.guest.get('aliyunVideo/getVideoPlayauthById', async ({ user, token, caller, query }) => {
    const found = courses.lesson(query.videoId)
    if (!courses.mayWatch(user, found))
      throw new Refusal('购买后可观看完整课程', 403)
    // Waits for the video before giving out its address. `small` has to agree here and in the
    // address below, so that the size requested is the one prepared.
    await videos.prepare(found, caller, !!query.small)
    const address = videos.address(found.lesson.id, user)
    return {
      response: { playAuth: `/file/course/film/${address}${query.small ? '?small=1' : ''}`, captions: `/file/course/captions/${address}` },
      // Videos are requested without a login, so the device's token identifies the user.
      ...user && { token },
    }
  })

  post('app/course/onlinecourseinfo/saveVideoTimeV2', ({ user, body }) => courses.stopAt(user, body.lastDirectoryId, body.lastPlayTime, body.playTime))
  post('app/course/onlinecourseinfo/updateViewScheduleV2', ({ user, body }) => courses.markWatched(user, body.directoryId))

  get('app/course/onlinecourseinfo/getMyCourseStudyCenterListByPage', ({ user, query }) => {
    const studies = courses.studies.find({ userId: user.id }, { by: 'gmtStudy', latestFirst: true })
    const finished = studies.filter(({ finishPercentage }) => finishPercentage === 100)
    // Whatever isn't finished counts as underway, even at 0 percent, so the two numbers below add
    // up to all studies. Percentages of 100, 40 and 0 make one finished and two underway.
    const underway = studies.filter(study => !finished.includes(study))
    // `stuStatus` only selects the list. Both numbers and the total play time cover all studies of
    // the user, whatever page is shown.
    return {
      list: paginate(query.stuStatus ? finished : underway, query, ({ id, courseId, finishPercentage }) => ({
        id,
        courseId,
        finishPercentage,
        onlineCourseInfo: courses.shown(courses.get(courseId)),
      })),
      stuIngNum: underway.length,
      stuOverNum: finished.length,
      sumPlayTime: studies.reduce((sum, { playTime }) => sum + playTime, 0),
    }
  })

  // Whether the iOS app may sell courses. An app store that forbids such sales would need `false`.
  guest.get('app/common/checkIfShowIosPay', () => ({ ifShow: true }))
}

/** The sale of courses, and their evaluations. */
export const courseSales: Area = ({ guest, post }, { courses, evaluations, orders, sales }) => {
  sales.open(orderTypes.course, {
    applianceType: couponScopes.courses,
    product(goodsId, user) {
      const course = courses.records.get(goodsId)
      if (!course)
        return
      // Refuses a second purchase before an order for it is priced.
      if (courses.right(user, goodsId))
        throw new Refusal('您已购买过这门课程')
      // Fees are whole hundredths of the price. Rounding is needed because 19.9 * 100 gives
      // 1989.9999999999998 in floating point, which becomes 1990.
      return {
        goodsName: course.courseName,
        fee: Math.round((user.ifMember ? course.priceMember : course.price) * 100),
        originalFee: Math.round(course.price * 100),
      }
    },
    grant: (user, { goodsId, id }) => courses.giveAccess(user, goodsId, id),
    // Access was given under the order's id, so taking it back needs only that id and not the
    // user.
    revoke: (_, { id }) => courses.takeBackAccess(id),
    vouchers: tutorVouchers,
  })
  // The list of evaluations below reads by this same key, for example `course-1`, so both must
  // change together.
  evaluations.allow(orderTypes.course, { about: ({ goodsId }) => `course-${goodsId}` })

  guest.get('course/onlinecourseorderevaluation/list', ({ query }) => ({ list: evaluations.page(`course-${query.courseId}`, query) }))

  // The order must belong to the user, which `requireOwn` checks before anything is added.
  // `orderId` is split off so that it doesn't become part of the evaluation, and `void` keeps the
  // result out of the response.
  post(
    'app/course/onlinecourseinfo/saveEvalute',
    ({ user, body: { orderId, ...evaluation } }) =>
      void evaluations.add(requireOwn(orders.records.get(orderId), user), user, evaluation),
  )
}
