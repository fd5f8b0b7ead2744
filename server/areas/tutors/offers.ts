/*
 * Lets tutors change their profile and add, edit or delete the services they sell. Each handler
 * first finds the tutor behind the user, and a service is reached through `own`, which refuses
 * those of other tutors. Forms are completed from what is stored and checked before anything is
 * written. A new name is carried into courses and camps by `rename`, which needs the tutor's old
 * name and so runs before the profile is updated.
 */
import type { TutorInfo, User } from '@domain/records'
import type { Area } from '../../api'
import type { Services } from '../../services'
import { firstFault } from '@domain/forms'
import { profileOf, tutorProfile } from '@domain/tutors/application'
import { blankOffer, formOf, offerFields, offerFrom, toldBy } from '@domain/tutors/offers'
import { check, Refusal } from '../../refusals'

/** What a tutor teaches goes on under their new name. */
export function rename({ camps, courses, tutors }: Services, tutor: TutorInfo, name: string) {
  const { tutorNameEn: before } = tutor
  // The profile form is saved as a whole, so the name often comes in unchanged.
  if (name === before)
    return
  // Checked before the first write, so that a name that is refused here leaves courses and camps
  // as they were.
  tutors.checkName(name, tutor)
  courses.records.find({ teacher: before }).forEach(({ id }) => courses.records.update(id, { teacher: name }))
  camps.records.find()
    .filter(({ tutorNames }) => tutorNames.includes(before))
    .forEach(({ id, tutorNames }) =>
      camps.records.update(id, { tutorNames: tutorNames.map(one => one === before ? name : one) }))
}

/** What tutors tell of themselves, and what they sell at their own prices. */
export const tutorOffers: Area = ({ post }, services) => {
  const { files, tutorMarket, tutors } = services
  function teaching(user: User) {
    const tutor = tutors.of(user)
    if (!tutor)
      throw new Refusal('成为导师后才能上架服务', 403)
    return tutor
  }
  function own(id: unknown, user: User) {
    const offer = tutorMarket.offers.get(id)
    // A missing offer has an undefined `tutorId`, so it gets the same answer as an offer of
    // somebody else.
    if (offer?.tutorId !== teaching(user).id)
      throw new Refusal('服务不存在或已下架', 404)
    return offer
  }

  // Splits at spaces and at Western or Chinese commas: '北京, 上海、' gives two words, as `filter`
  // drops the empty end.
  const words = (text: string) => text.split(/[\s,，、]+/).filter(Boolean)
  post('app/tutor/tutorinfo/update', ({ user, body: { photo, ...changes } }) => {
    const tutor = teaching(user)
    // Fields that weren't sent keep their stored value, and the check below sees the complete
    // profile.
    const profile = { ...profileOf(tutor), ...changes }
    check(firstFault(tutorProfile, profile))
    rename(services, tutor, profile.tutorNameEn)
    const { fileName, cities, workYear, ...told } = profile
    // If no file of this user is found for `photo`, the old picture stays. A `workYear` that is no
    // number becomes 0.
    tutors.records.update(tutor.id, {
      ...told,
      photo: files.find(photo, user)?.url ?? tutor.photo,
      fileName: words(fileName),
      cities: words(cities),
      workYear: Number(workYear) || 0,
    })
  })

  post('app/tutor/tutorserviceprovided/save', ({ user, body: { id, ...changes } }) => {
    const { id: tutorId } = teaching(user)
    // Without an id this is a new offer, which starts from the blank form.
    const form = { ...(id ? formOf(own(id, user)) : blankOffer), ...changes }
    check(firstFault(offerFields, form))
    const offer = offerFrom(toldBy(form))
    // The offer being edited is left out, or it would clash with its own name and its own type
    // below.
    const others = tutorMarket.offersOf({ id: tutorId }).filter(other => other.id !== id)
    if (others.some(({ serviceName }) => serviceName === offer.serviceName))
      throw new Refusal('已经有同名的服务了')
    if (offer.serviceType === 2 && others.some(({ serviceType }) => serviceType === 2))
      throw new Refusal('图文咨询只能上架一项')
    if (id) {
      // What the staff have checked stays.
      tutorMarket.offers.update(own(id, user).id, {
        ...offer,
        ifShowCert: own(id, user).ifShowCert,
        engCert: own(id, user).engCert,
        certNameShow: own(id, user).certNameShow,
      })
    }
    else {
      tutorMarket.offers.insert({ ...offer, tutorId })
    }
  })
  post('app/tutor/tutorserviceprovided/delete/:id', ({ user, params }) => void tutorMarket.offers.remove({ id: own(params.id, user).id }))
}
