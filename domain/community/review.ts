/** The `reason` of content that was taken down and submitted again, until the staff decide. */
export const resubmittedReason = '已重新提交，正在等待审核。'
