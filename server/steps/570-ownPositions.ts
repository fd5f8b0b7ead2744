import type { Step } from '.'

/**
 * Imported positions of real employers were marked as samples, with a wrong mail address: "jobs@hr@jiangwan.cn.example"
 * instead of "hr@jiangwan.cn".
 */
export const change: Step = ({ positions: { records } }) => records.find().forEach((position) => {
  const [, resumeEmail] = /^jobs@([^@]+@.+)\.example$/.exec(position.resumeEmail) ?? []
  if (resumeEmail)
    records.updateQuietly(position, { resumeEmail, ifSample: 0 })
})
