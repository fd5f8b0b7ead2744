import type { Step } from '.'
import { addPositions } from './texts/positions'
import text from './texts/positions.md?raw'

/** Sample positions for many trades. */
export const fill: Step = services => addPositions(services, text)
