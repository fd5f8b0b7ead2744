import { http } from '../service'

/** The pages of an application. Pupils have their own pages, and need a signature of their guardian. */
export const applicationPages = (ofPupil: unknown) => ofPupil
  ? { form: '/pages/project/applyV2', photo: '/pages/project/cropperV2', result: '/pages/project/applyResultV2' }
  : { form: '/pages/project/apply', photo: '/pages/project/cropper', result: '/pages/project/applyResult' }

/** Loads an application: with all its projects, or only the one with `projectId`. */
export const loadApplication = (applyNo: string, projectId = '') => projectId
  ? http.get('app/veltoproject/getApplyProjectInfoByApplyNoAndProjectId/:applyNo/:projectId', { applyNo, projectId })
  : http.get('app/veltoproject/getApplyProjectInfoByApplyNo/:applyNo', { applyNo })

const parts = (time: Date) => [
  time.getFullYear(),
  time.getMonth() + 1,
  time.getDate(),
  time.getHours(),
  time.getMinutes(),
  time.getSeconds(),
  time.getMilliseconds(),
]

/** The number that identifies an application from its first save on, so that a retry doesn't create a second one. */
export const newApplyNo = (time = new Date()) => parts(time).join('')
