import type { Step } from '.'
import { projectStates } from '@domain/projects/applications'

/** Vouchers go with the fee of a project, not with its acceptance: those that only wait for one are free again. */
export const change: Step = ({ coupons, projectApplications: { applied } }) => {
  for (const { id, fee, couponsId } of applied.find({ state: projectStates.accepted })) {
    const voucher = coupons.records.get(couponsId)
    if (!voucher)
      continue
    coupons.records.update(voucher.id, { status: 0 })
    applied.update(id, { fee: fee + voucher.coupons * 100, couponsId: 0 })
  }
}
