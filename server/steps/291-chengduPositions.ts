import type { Step } from '.'
import text from './texts/chengduPositions.md?raw'
import { addPositions } from './texts/positions'

/** Kitchens and internships in 成都, where a cook and a student of accounting found hardly any. */
export const fill: Step = services => addPositions(services, text)
