/** The largest file that can be uploaded, in bytes. */
export const largestFile = 20 * 1024 * 1024
export const fileTooLarge = `文件不能超过${largestFile / 1024 / 1024}MB`
