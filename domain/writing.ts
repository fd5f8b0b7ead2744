import type { Tier } from './money/stores'

/** Uses of the writing assistant, beyond those that are free. */
export const writingPacks: (Tier & { uses: number })[] = [
  { goodsId: 1, goodsName: 'AI助手30次加油包', fee: 9_90, originalFee: 9_90, uses: 30 },
  { goodsId: 2, goodsName: 'AI助手80次加油包', fee: 15_00, originalFee: 15_00, uses: 80 },
  { goodsId: 3, goodsName: 'AI助手200次加油包', fee: 30_00, originalFee: 30_00, uses: 200 },
]

/** Drafts that cost nothing: for members each day, for others in all. */
export const freeDrafts = { members: 10, others: 3 } as const
/** AI points for the better wording of a text. */
export const polishingPrice = 1

export const longestInstruction = 200
/** Of a text to be improved, without its formatting. */
export const longestOriginal = 400
export const longestKeyword = 10

/** How the user's own text counts: without tags and white space. */
export const bareLength = (html: string) => html.replace(/[\n\t\r]/g, '').replace(/<[^<>]+>/g, '').replace(/&nbsp;/g, '').replace(/\s/g, '').length
