import type { Step } from '.'

/** Each month of a tutor keeps its scores from now on. */
export const fill: Step = ({ ratings }) => ratings.begin()
