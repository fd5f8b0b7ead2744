import { system } from '@/platform/device'
import { API_GETVELTOCONFIG } from './config'
import { httpNoToken } from './service'

/** True in the iPhone version that its store is looking at. What the store doesn't allow stays hidden there. */
export async function underReview() {
  if (system.platform !== 'ios')
    return false
  const { veltoConfig } = await httpNoToken.get(API_GETVELTOCONFIG)
  return Number(veltoConfig.appVersionCode) === system.appVersionCode
}
