/*
 * Requests a sales product by project id, and derives the answer's type from the same path.
 */
import type { Answers } from '@domain/answers'
import { httpNoToken } from '@/common/service'

export type Sold = Answers['project/salesproductinfo/getSalesProductInfoById/:projectId']

/**
 * A missing or empty id is sent as '0', so the path parameter is never empty.
 */
export const findProduct = (projectId = '') => httpNoToken.get('project/salesproductinfo/getSalesProductInfoById/:projectId', { projectId: projectId || '0' })
