import type { Given } from '@domain/calls'
import { httpNoToken } from '@/common/service'

export type SoldProduct = Given<'project/salesproductinfo/getSalesProductInfoById/:projectId'>

export const findProduct = (projectId = '') => httpNoToken.get('project/salesproductinfo/getSalesProductInfoById/:projectId', { projectId: projectId || '0' })
