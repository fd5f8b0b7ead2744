import type { CampPackage, JobTrainingCamp } from '../records'

/** The name of a camp package, as orders show it. */
export const packageTitle = ({ projectName }: Pick<JobTrainingCamp, 'projectName'>, { packageName }: Pick<CampPackage, 'packageName'>) =>
  `${projectName}(${packageName})`

/** Why a user can't buy a camp package: the user has bought it `count` times, or no places are left. */
export const campObstacle = ({ count, ifOverLimit }: { count: number, ifOverLimit: boolean }) =>
  count > 0
    ? '请勿重复购买，您可前往我的订单中查看！'
    : ifOverLimit ? '活动太火爆了，人数已达上限，请联系客服或学校老师！' : undefined

export const termHasBegun = '这一期已经开营，请选择下一期'
