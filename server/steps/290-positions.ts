import type { Step } from '.'
import { addPositions } from './texts/positions'
import text from './texts/positions.md?raw'

/** Adds sample positions in many occupations. */
export const fill: Step = services => addPositions(services, text)
