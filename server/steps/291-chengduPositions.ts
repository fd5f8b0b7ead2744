import type { Step } from '.'
import text from './texts/chengduPositions.md?raw'
import { addPositions } from './texts/positions'

/** Adds sample positions in 成都: jobs in kitchens and internships, of which there were hardly any. */
export const fill: Step = services => addPositions(services, text)
