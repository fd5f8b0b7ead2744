import { system } from '@/platform/device'
import { API_GETVELTOCONFIG } from './config'
import { httpNoToken } from './service'

/** Whether this is the iOS version that Apple is reviewing for its App Store. It hides what Apple doesn't allow. */
export async function underReview() {
  if (system.platform !== 'ios')
    return false
  const { veltoConfig } = await httpNoToken.get(API_GETVELTOCONFIG)
  return Number(veltoConfig.appVersionCode) === system.appVersionCode
}
