/*
 * Changes the basic information of a resume and manages the photos that a user can choose from.
 * The update calls and the photo upload all end in `change`, which checks the resume and the photo
 * before it writes, and then carries some values over to the user's profile. Photos have their own
 * records, so they outlast a change of photo in a resume.
 */
import type { CvBasic, Photo, User } from '@domain/records'
import type { Area, Call } from '../../api'
import { Refusal, requireOwn } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    photo: Photo
  }
}

/** The basic information in resumes, with the user's photos. */
export const basics: Area = ({ get, post }, { files, publishedSamples, resumes, store, users }) => {
  const photos = store.records('photo')

  function change(resumeId: number | undefined, changes: Partial<CvBasic>, user: User) {
    const resume = resumes.changeable(resumeId, user)
    if (changes.headImg && !files.find(changes.headImg, user))
      throw new Refusal('照片不存在，请重新上传')
    resumes.basics.update(resumes.basic(resume.id).id, changes)
    resumes.touch(resume.id)
    // Only an online resume passes its birthday on to the user.
    if (resume.ifOnline && changes.birthday)
      users.records.update(user.id, { birthday: changes.birthday })
    if (changes.targetCityName && !resume.serviceItemId)
      users.addPreferredCities(changes.targetCityName, user)
  }

  // This call names the basic information, not the resume, so the resume is looked up first. `id`
  // is split off so that it isn't written as a change.
  const changeById = ({ user, body: { id, ...changes } }: Call<'app/cv/updateCvBasicInfo'>) => change(resumes.basics.get(id)?.resumeId, changes, user)
  post('app/cv/updateCvBasicInfo', changeById)
  post('app/cv/updateCvBasicInfoAllowNull', changeById)
  post('app/cv/updateCvBasicInfoByResumeId', ({ user, body: { resumeId, ...changes } }) => change(resumeId, changes, user))

  /** Sets a new photo, and keeps it for the user's other resumes. */
  post('app/cv/saveHeadPhoto', ({ user, body: { resumeId, headImg } }) => {
    const file = files.find(headImg, user)
    if (!file)
      throw new Refusal('照片不存在，请重新上传')
    // Choosing the same file again reuses its record, so the list shows no duplicates.
    const photo
      = photos.first({ userId: user.id, headImg: file.url }) ?? photos.insert({ userId: user.id, headImg: file.url })
    change(resumeId, { headImg: photo.headImg, headImgId: photo.id }, user)
  })

  get('app/cv/myPhotoList', ({ user }) => ({ list: photos.find({ userId: user.id }, { latestFirst: true }) }))

  post('app/cv/deleteMyPhoto/:id', ({ user, params }) => {
    const { id, headImg } = requireOwn(photos.get(params.id), user)
    // The record goes in any case, even if the file has to stay.
    photos.remove({ id })
    // The file is only deleted if no resume and no published sample shows the photo.
    const samples = publishedSamples.offered.find({ userId: user.id, status: 'published' })
    if (!resumes.basics.count({ headImg }) && !samples.some(({ sample }) => sample?.photo === headImg))
      files.remove({ url: headImg })
  })
}
