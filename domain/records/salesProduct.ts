import type { Stored } from '.'

/** A programme that was sold. Whoever follows its link first has it. */
export interface SalesProductInfo extends Stored {
  /** What the link carries; nobody can guess it. */
  projectId: string
  productName: string
  productType: number
  /** 0 until somebody has joined. */
  userId: number
}

export const programmes: Record<number, string> = { 1: '求职能力提升计划', 2: '科研背景提升计划' }
