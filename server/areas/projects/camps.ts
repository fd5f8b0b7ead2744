/*
 * Shows the catalogue of camps and sells their packages. The first area answers the lists, the
 * details and the check before a purchase. The second registers with `sales` how an order is
 * priced, granted and revoked, and with `evaluations` from when it may be evaluated. Both find the
 * courses of a package through `coursesOf`. Granting and revoking belong together: what an order
 * opened is found again by its id.
 */
import type { CampPackage } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import type { Services } from '../../services'
import { dottedDate, formatDate } from '@domain/dates'
import { couponScopes } from '@domain/money/coupons'
import { orderTypes } from '@domain/money/orders'
import { packageTitle, termHasBegun } from '@domain/projects/camps'
import { projectFee } from '@domain/projects/prices'
import { projectTypes } from '@domain/projects/workspace'
import { campPosters } from '@domain/promotion/items'
import { tutorStates } from '@domain/tutors/tutorStates'
import { Refusal, refuseIf } from '../../refusals'
import { tutorVouchers } from '../../services/money/coupons'
import { resultPage } from '../../services/searchRanking'

/**
 * Matches courses by name, so one that has been renamed drops out of the details and of the grant
 * without an error.
 */
const coursesOf = ({ camps, courses }: Pick<Services, 'camps' | 'courses'>, packages: CampPackage[]) =>
  courses.records.find({ courseName: packages.flatMap(campPackage => camps.courseNames(campPackage)) })

/** The catalogue of camps. */
export const campsArea: Area = ({ get, post, guest }, { camps, courses, tutors }) => {
  guest.get('project/jobtrainingcamp/queryJobTrainingCampHome', () => ({ list: camps.search({}).found.map(camps.listed) }))
  guest.get('project/jobtrainingcamp/queryJobTrainingCampListByPage', ({ query }) =>
    resultPage(camps.search({ ...query, jobOrientation: query.chooseJobOrientationId }), query, camps.listed))
  guest.get('project/jobtrainingcamp/addClickNumById/:id', ({ params }) => {
    const camp = camps.get(params.id)
    camps.records.updateQuietly(camp, { clicks: camp.clicks + 1 })
  })

  // Shared by the signed-in route and the guest route, hence the type of a guest's call. The user
  // is handed on to `withDetails`.
  const campInfo = ({ user, params }: GuestCall<'project/jobtrainingcamp/getJobTrainingCampInfo/:id'>) => {
    const camp = camps.get(params.id)
    return {
      jobTrainingCamp: camps.withDetails(camp, user),
      onlineCourseInfoList: coursesOf({ camps, courses }, camps.packages.find({ campId: camp.id })).map(courses.shown),
      // Only tutors who sell services have a page of their own.
      tutorInfoList: camps.tutorsOf(camp).filter(({ status }) => status === tutorStates.selling).map(tutors.shown),
    }
  }
  get('app/project/jobtrainingcamp/getJobTrainingCampInfo/:id', campInfo)
  guest.get('project/jobtrainingcamp/getJobTrainingCampInfo/:id', campInfo)

  // Throws a 404 for an unknown id, so its callers can rely on a package.
  function findPackage(id: unknown) {
    const campPackage = camps.packages.get(id)
    if (!campPackage)
      throw new Refusal('套餐不存在或已下架', 404)
    return campPackage
  }
  post('app/project/jobtrainingcamp/checkIfBuyJobTrainingCamp', ({ user, body }) => {
    const campPackage = findPackage(body.projectPackageId)
    const place = camps.placeFor(campPackage, user)
    // A term that has begun stops those whose count is zero. With any other count the answer is
    // still given.
    refuseIf(!place.count && camps.hasBegun(campPackage) ? termHasBegun : undefined)
    return place
  })
  get('app/project/jobtrainingcamp/getCampInfoByIdAndPackageId', ({ user, query }) => {
    const jobTrainingCampPackage = findPackage(query.packageId)
    return {
      jobTrainingCamp: {
        ...camps.listed(camps.get(jobTrainingCampPackage.campId)),
        gmtStart: camps.startFor(user, jobTrainingCampPackage),
        jobTrainingCampPackage,
      },
    }
  })

  guest.get('app/activity/distributioncategory/info/:id', ({ params }) => {
    // Compares the entries instead of indexing with the id, so that an id like "constructor" finds
    // nothing inherited from the object.
    const poster = Object.entries(campPosters).find(([id]) => id === params.id)?.[1]
    const camp = poster && camps.records.first({ projectName: poster.projectName })
    if (!camp)
      throw new Refusal('活动不存在或已结束', 404)
    // With no open terms the text is empty, and the request still succeeds.
    return { entity: { activeDates: camps.openTerms(camp).map(({ gmtStart }) => gmtStart).join('，') } }
  })
}

/** The sale of camps. Buyers of a package take part without an application, and get its courses. */
export const campSale: Area = (_, { camps, courses, evaluations, now, sales, workspaces }) => {
  sales.open(orderTypes.camp, {
    applianceType: couponScopes.courses,
    // An unknown package gives undefined, while an obstacle is thrown as a refusal before any
    // price is worked out. `projectFee` takes yuan and gives cents, and the original price is
    // multiplied to match: 399 becomes 39900.
    product(goodsId, user) {
      const campPackage = camps.packages.get(goodsId)
      if (!campPackage)
        return undefined
      refuseIf(camps.obstacle(campPackage, user))
      const { campId, price, originalPrice } = campPackage
      return {
        goodsName: packageTitle(camps.get(campId), campPackage),
        fee: projectFee(price, user),
        originalFee: originalPrice * 100,
      }
    },
    // Access is given under the order's id, which is all that `revoke` has to take it back by. The
    // package must still exist when the payment arrives, because the lookup is asserted and not
    // checked.
    grant(buyer, { id, goodsId, outTradeNo }) {
      for (const course of coursesOf({ camps, courses }, [camps.packages.get(goodsId)!]))
        courses.giveAccess(buyer, course.id, id)
      // Creates the participation now, so that the lessons are in the buyer's calendar.
      workspaces.enter(buyer, { projectType: projectTypes.camp, applyId: 0, applyNo: outTradeNo })
    },
    // Undoes both halves of the grant. If one stayed, a refunded buyer would keep either the
    // courses or the participation.
    revoke({ id: userId }, { id }) {
      courses.takeBackAccess(id)
      workspaces.leave({ userId, projectType: projectTypes.camp, sourceId: id })
    },
    endsByShare: true,
    vouchers: tutorVouchers,
  })
  evaluations.allow(orderTypes.camp, {
    // Evaluations are gathered by camp, not by package or term: two packages with `campId` 7 both
    // give "camp-7".
    about: ({ goodsId }) => `camp-${camps.packages.get(goodsId)!.campId}`,
    obstacle(order) {
      // The comparison is strict, so evaluating is open from the first day itself.
      const firstDay = camps.firstDayOf(order)
      return firstDay > formatDate(now()) ? `${dottedDate(firstDay)}开营，开营后才能评价` : undefined
    },
  })
}
