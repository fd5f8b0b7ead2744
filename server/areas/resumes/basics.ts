import type { CvBasic, Photo, User } from '@domain/records'
import type { Area, Call } from '../../api'
import { own, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    photo: Photo
  }
}

/** Who a resume is about, with their photos. */
export const basics: Area = ({ get, post }, { files, published, resumes, store, users }) => {
  const photos = store.records('photo')

  function change(resumeId: number | undefined, sent: Partial<CvBasic>, user: User) {
    const resume = resumes.changeable(resumeId, user)
    if (sent.headImg && !files.find(sent.headImg, user))
      throw new Refusal('照片不存在，请重新上传')
    resumes.basics.update(resumes.basic(resume.id).id, sent)
    resumes.touch(resume.id)
    if (resume.ifOnline && sent.birthday)
      users.records.update(user.id, { birthday: sent.birthday })
    if (sent.targetCityName && !resume.serviceItemId)
      users.lookIn(sent.targetCityName, user)
  }

  const changeById = ({ user, body: { id, ...sent } }: Call<'app/cv/updateCvBasicInfo'>) => change(resumes.basics.get(id)?.resumeId, sent, user)
  post('app/cv/updateCvBasicInfo', changeById)
  post('app/cv/updateCvBasicInfoAllowNull', changeById)
  post('app/cv/updateCvBasicInfoByResumeId', ({ user, body: { resumeId, ...sent } }) => change(resumeId, sent, user))

  /** The new photo of a resume, kept for the user's others too. */
  post('app/cv/saveHeadPhoto', ({ user, body: { resumeId, headImg } }) => {
    const file = files.find(headImg, user)
    if (!file)
      throw new Refusal('照片不存在，请重新上传')
    const photo
      = photos.first({ userId: user.id, headImg: file.url }) ?? photos.insert({ userId: user.id, headImg: file.url })
    change(resumeId, { headImg: photo.headImg, headImgId: photo.id }, user)
  })

  get('app/cv/myPhotoList', ({ user }) => ({ list: photos.find({ userId: user.id }, { latestFirst: true }) }))

  post('app/cv/deleteMyPhoto/:id', ({ user, params }) => {
    const { id, headImg } = own(photos.get(params.id), user)
    photos.remove({ id })
    // Resumes that show it keep it, samples made of them too.
    const samples = published.offered.find({ userId: user.id, status: 'published' })
    if (!resumes.basics.count({ headImg }) && !samples.some(({ sample }) => sample?.photo === headImg))
      files.remove({ url: headImg })
  })
}
