/*
 * Looks up a sold product by its project id, and takes the product's type from the reply declared
 * for that call.
 */
import type { CallReply } from '@domain/calls'
import { httpNoToken } from '@/common/service'

export type SoldProduct = CallReply<'project/salesproductinfo/getSalesProductInfoById/:projectId'>

/**
 * A missing id is sent as `0`, so that the path parameter is filled.
 */
export const findProduct = (projectId = '') => httpNoToken.get('project/salesproductinfo/getSalesProductInfoById/:projectId', { projectId: projectId || '0' })
