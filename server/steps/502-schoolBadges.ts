import type { Step } from '.'
import { correct } from './correct'

/** Templates bear a school's name until somebody adds its badge. */
export const change: Step = services => correct(services, 'giftActivity', { 模板里有校徽: '模板里有校名和校训' })
