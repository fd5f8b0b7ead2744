import type { Step } from '.'
import { correct } from './correct'

/** A text promised templates with the school's badge. They only have its name and motto until a badge is added. */
export const change: Step = services => correct(services, 'giftActivity', { 模板里有校徽: '模板里有校名和校训' })
