/*
 * Saves what tutors write about themselves and the services they offer. Both forms work alike:
 * stored values are overlaid with the changes, the whole form is checked, and then it is converted
 * and written. `tutorOf` and `ownOffer` guard the handlers, so a user reaches just their own tutor
 * record and offers. `renameInCourses` keeps the references by name in step and is exported
 * because an accepted application can change a lecturer's name too.
 */
import type { TutorInfo, User } from '@domain/records'
import type { Area } from '../../api'
import type { Services } from '../../services'
import { firstError } from '@domain/forms'
import { isQuestion } from '@domain/tutors/items'
import { blankOffer, offerFields, offerForm, offerFrom, offerInput } from '@domain/tutors/offers'
import { profileForm, tutorProfile } from '@domain/tutors/tutorForms'
import { Refusal, refuseIf } from '../../refusals'

/** Changes the name of a tutor in courses and camps, which refer to their tutors by name. */
export function renameInCourses({ camps, courses, tutors }: Services, tutor: TutorInfo, name: string) {
  const { tutorNameEn: before } = tutor
  // Saving a profile without a new name ends here, without a name check or any writes.
  if (name === before)
    return
  // Has to come before the updates: if it throws, no course or camp has been renamed.
  tutors.checkName(name, tutor)
  courses.records.find({ teacher: before }).forEach(({ id }) => courses.records.update(id, { teacher: name }))
  camps.records.find()
    .filter(({ tutorNames }) => tutorNames.includes(before))
    .forEach(({ id, tutorNames }) =>
      camps.records.update(id, { tutorNames: tutorNames.map(tutorName => tutorName === before ? name : tutorName) }))
}

/** Tutors edit their public profile, and the services that they sell. */
export const tutorOffers: Area = ({ post }, services) => {
  const { files, tutorMarket, tutors } = services
  function tutorOf(user: User) {
    const tutor = tutors.of(user)
    if (!tutor)
      throw new Refusal('成为导师后才能上架服务', 403)
    return tutor
  }
  function ownOffer(id: unknown, user: User) {
    const offer = tutorMarket.offers.get(id)
    // `offer?.` makes an unknown id fail the comparison as well, so the answer doesn't tell
    // whether the offer exists.
    if (offer?.tutorId !== tutorOf(user).id)
      throw new Refusal('服务不存在或已下架', 404)
    return offer
  }

  // Accepts spaces, both kinds of comma and '、' as separators. 'a, b' gives ['a', 'b'], and an
  // empty text gives an empty list.
  const words = (text: string) => text.split(/[\s,，、]+/).filter(Boolean)
  post('app/tutor/tutorinfo/update', ({ user, body: { photo, ...changes } }) => {
    const tutor = tutorOf(user)
    // The changes come last and win. Checking the merged form also covers rules that the sent
    // fields alone might not meet.
    const profile = { ...profileForm(tutor), ...changes }
    refuseIf(firstError(tutorProfile, profile))
    // Runs before the update of the tutor because it finds courses and camps by the old name, and
    // after the form check so that a faulty form renames nothing.
    renameInCourses(services, tutor, profile.tutorNameEn)
    const { fileName, cities, workYear, ...texts } = profile
    // An unknown photo leaves the old one in place, and a `workYear` that can't be read as a
    // number is stored as 0.
    tutors.records.update(tutor.id, {
      ...texts,
      photo: files.find(photo, user)?.url ?? tutor.photo,
      fileName: words(fileName),
      cities: words(cities),
      workYear: Number(workYear) || 0,
    })
  })

  post('app/tutor/tutorserviceprovided/save', ({ user, body: { id, ...changes } }) => {
    const { id: tutorId } = tutorOf(user)
    const form = { ...(id ? offerForm(ownOffer(id, user)) : blankOffer), ...changes }
    refuseIf(firstError(offerFields, form))
    const offer = offerFrom(offerInput(form))
    // Without this filter, saving an offer under its unchanged name would be refused as a
    // duplicate of itself.
    const others = tutorMarket.offersOf({ id: tutorId }).filter(other => other.id !== id)
    if (others.some(({ serviceName }) => serviceName === offer.serviceName))
      throw new Refusal('已经有同名的服务了')
    // A tutor can have one question service. Editing the existing one passes, as it isn't among
    // `others`.
    if (isQuestion(offer) && others.some(isQuestion))
      throw new Refusal('图文咨询只能上架一项')
    if (id) {
      // Certificates were checked by the staff, so tutors can't change them.
      const { ifShowCert, engCert, certNameShow } = ownOffer(id, user)
      // The stored certificate fields follow `...offer`, so they overwrite whatever the form
      // contained.
      tutorMarket.offers.update(id, { ...offer, ifShowCert, engCert, certNameShow })
    }
    else {
      tutorMarket.offers.insert({ ...offer, tutorId })
    }
  })
  // `ownOffer` throws before `remove` is called, so an offer of another tutor stays.
  post('app/tutor/tutorserviceprovided/delete/:id', ({ user, params }) => void tutorMarket.offers.remove({ id: ownOffer(params.id, user).id }))
}
