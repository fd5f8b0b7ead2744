import type { Step } from '.'
import { gifts } from './texts/gifts'

/** The points mall opens with these. */
export const fill: Step = ({ store }) => gifts.forEach(gift => store.records('giftPack').insert({ ...gift, exchangeNum: 0 }))
