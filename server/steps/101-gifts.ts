import type { Step } from '.'
import { gifts } from './texts/gifts'

/** Adds the rewards that users can buy with points. */
export const fill: Step = ({ store }) => gifts.forEach(gift => store.records('giftPack').insert({ ...gift, exchangeNum: 0 }))
