import { system } from '@/platform/device'
import { httpNoToken } from './service'

/**
 * Whether this is the iOS version that Apple is reviewing for its App Store. This version hides what Apple doesn't
 * allow.
 */
export async function underReview() {
  if (system.platform !== 'ios')
    return false
  const { veltoConfig } = await httpNoToken.get('app/common/getVeltoConfigInfo')
  return Number(veltoConfig.appVersionCode) === system.appVersionCode
}
