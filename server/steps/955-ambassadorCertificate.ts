import type { Step } from '.'
import { certificateName } from '@domain/promotion/ambassadors'

/** Adds the certificate that ambassadors can order at the end of a term. */
export const fill: Step = ({ store }) => void store.records('giftPack').insert({
  type: -1,
  giftName: certificateName,
  picture: 'certificate',
  integral: 0,
  exchangeNum: 0,
  mallDesc: '写着你的名字和任期，寄到你手里',
  response: '填好地址，七个工作日内寄出',
})
