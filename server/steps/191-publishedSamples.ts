import type { Step } from '.'

/** Resumes that the staff had agreed to before are shown as samples from now on. */
export const change: Step = ({ catalogue: { published } }) => {
  published.offered.find({ status: 'published' }).filter(({ sample }) => !sample).forEach(offer => published.publish(offer))
}
