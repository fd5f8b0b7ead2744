import type { Step } from '.'

/** Publishes resumes that the staff had accepted as samples before the app could show them. */
export const change: Step = ({ catalogue: { published } }) => {
  published.offered.find({ status: 'published' }).filter(({ sample }) => !sample).forEach(offer => published.publish(offer))
}
