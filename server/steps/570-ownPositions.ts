import type { Step } from '.'

/** Positions of real employers were taken for samples, and applications to them went to an address that isn't one. */
export const change: Step = ({ jobs: { records } }) => records.find().forEach((position) => {
  const [, resumeEmail] = /^jobs@([^@]+@.+)\.example$/.exec(position.resumeEmail) ?? []
  if (resumeEmail)
    records.updateQuietly(position, { resumeEmail, ifSample: 0 })
})
