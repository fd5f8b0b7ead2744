import type { SalesProductInfo } from '@domain/records'
import { httpNoToken } from '@/common/service'

export interface Sold { salesProductInfo?: Pick<SalesProductInfo, 'productName' | 'productType'>, ifBinding: boolean }

export const findProduct = (projectId = '') => httpNoToken.get<Sold>(`project/salesproductinfo/getSalesProductInfoById/${encodeURIComponent(projectId || '0')}`)
