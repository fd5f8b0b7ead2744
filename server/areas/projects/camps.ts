import type { CampPackage } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import type { Services } from '../../services'
import { orderTypes } from '@domain/money/orders'
import { packageTitle, termHasBegun } from '@domain/projects/camps'
import { projectFee } from '@domain/projects/prices'
import { campPosters } from '@domain/promotion/items'
import { check, Refusal } from '../../refusals'
import { foundPage } from '../../services/answers'
import { tutorVouchers } from '../../services/money/coupons'

const coursesOf = ({ camps, courses }: Pick<Services, 'camps' | 'courses'>, packages: CampPackage[]) =>
  courses.records.find({ courseName: packages.flatMap(one => camps.courseNames(one)) })

/** Camps, to look at. */
export const campsArea: Area = ({ get, post, guest }, { camps, courses, tutors }) => {
  guest.get('project/jobtrainingcamp/queryJobTrainingCampHome', () => ({ list: camps.search({}).found.map(camps.listed) }))
  guest.get('project/jobtrainingcamp/queryJobTrainingCampListByPage', ({ query }) =>
    foundPage(camps.search({ ...query, jobOrientation: query.chooseJobOrientationId }), query, camps.listed))
  guest.get('project/jobtrainingcamp/addClickNumById/:id', ({ params }) => {
    const camp = camps.get(params.id)
    camps.records.note(camp, { clicks: camp.clicks + 1 })
  })

  const whole = ({ user, params }: GuestCall<'project/jobtrainingcamp/getJobTrainingCampInfo/:id'>) => {
    const camp = camps.get(params.id)
    return {
      jobTrainingCamp: camps.whole(camp, user),
      onlineCourseInfoList: coursesOf({ camps, courses }, camps.packages.find({ campId: camp.id })).map(courses.shown),
      // Those who have a page.
      tutorInfoList: camps.tutorsOf(camp).filter(({ status }) => status === 1).map(tutors.shown),
    }
  }
  get('app/project/jobtrainingcamp/getJobTrainingCampInfo/:id', whole)
  guest.get('project/jobtrainingcamp/getJobTrainingCampInfo/:id', whole)

  function campPackage(id: unknown) {
    const wanted = camps.packages.get(id)
    if (!wanted)
      throw new Refusal('套餐不存在或已下架', 404)
    return wanted
  }
  post('app/project/jobtrainingcamp/checkIfBuyJobTrainingCamp', ({ user, body }) => {
    const wanted = campPackage(body.projectPackageId)
    const place = camps.placeFor(wanted, user)
    check(!place.count && camps.hasBegun(wanted) ? termHasBegun : undefined)
    return place
  })
  get('app/project/jobtrainingcamp/getCampInfoByIdAndPackageId', ({ user, query }) => {
    const jobTrainingCampPackage = campPackage(query.packageId)
    return {
      jobTrainingCamp: {
        ...camps.listed(camps.get(jobTrainingCampPackage.campId)),
        gmtStart: camps.startFor(user, jobTrainingCampPackage),
        jobTrainingCampPackage,
      },
    }
  })

  guest.get('app/activity/distributioncategory/info/:id', ({ params }) => {
    const poster = Object.entries(campPosters).find(([id]) => id === params.id)?.[1]
    const camp = poster && camps.records.first({ projectName: poster.projectName })
    if (!camp)
      throw new Refusal('活动不存在或已结束', 404)
    return { entity: { activeDates: camps.openTerms(camp).map(({ gmtStart }) => gmtStart).join('，') } }
  })
}

/** What is bought is a package. Whoever has paid takes part by that alone, and has its courses. */
export const campSale: Area = (_, { camps, courses, evaluations, sales, workspaces }) => {
  sales.open(orderTypes.camp, {
    applianceType: 3,
    ware(goodsId, user) {
      const wanted = camps.packages.get(goodsId)
      if (!wanted)
        return undefined
      check(camps.obstacle(wanted, user))
      const { campId, price, originalPrice } = wanted
      return {
        goodsName: packageTitle(camps.get(campId), wanted),
        fee: projectFee(price, user),
        originalFee: originalPrice * 100,
      }
    },
    grant(buyer, { id, goodsId, outTradeNo }) {
      for (const course of coursesOf({ camps, courses }, [camps.packages.get(goodsId)!]))
        courses.open(buyer, course.id, id)
      // Its lessons stand in the schedule, whether or not its buyer looks in before.
      workspaces.enter(buyer, { projectType: 2, applyId: 0, applyNo: outTradeNo })
    },
    revoke({ id: userId }, { id }) {
      courses.close(id)
      workspaces.leave({ userId, projectType: 2, sourceId: id })
    },
    endsByShare: true,
    vouchers: tutorVouchers,
  })
  evaluations.subject(orderTypes.camp, ({ goodsId }) => `camp-${camps.packages.get(goodsId)!.campId}`)
}
