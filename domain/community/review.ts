/**
 * The `reason` of a post that the staff took down and its author has submitted again, until the staff decide about it.
 */
export const resubmittedReason = '已重新提交，正在等待审核。'
