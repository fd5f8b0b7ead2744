import type { Step } from '.'

/** The fee of a project takes no vouchers any more: those that members have chosen for it are good for everything. */
export const change: Step = ({ coupons: { records } }) =>
  records.find({ applianceType: 7, status: 0 }).forEach(({ id }) => records.update(id, { applianceType: 0 }))
