import { http } from '../service'

/** An application with all that belongs to it; with a project, only as far as it is for that one. */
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

/** The number that an application bears from its first save on, so that the same one sent twice is one. */
export const newApplyNo = (time = new Date()) => parts(time).join('')
