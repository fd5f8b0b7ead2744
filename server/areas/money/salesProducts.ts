/*
 * Records the sale of a programme under a random `projectId`, sends the link to the buyer's
 * mobile, and binds the sale to the first account that claims it. A `userId` of 0 marks a sale
 * that nobody has claimed. Guests can look up the product's name and whether it is taken, and
 * claiming it also enters the user into the workspace.
 */
import type { SalesProductInfo } from '@domain/records'
import type { Area } from '../../api'
import { randomBytes } from 'node:crypto'
import { projectTypes } from '@domain/projects/workspace'
import { soldProgrammes } from '@domain/records'
import { isMobile } from '@domain/validators'
import { Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds {
    salesProduct: SalesProductInfo
  }
}

/** Programmes that the staff sell. The buyer joins by a link in an SMS, which works for one account. */
export const salesProducts: Area = ({ get, guest }, { address, store, desk, outbox, workspaces }) => {
  const products = store.records('salesProduct')

  guest.get('project/salesproductinfo/getSalesProductInfoById/:projectId', ({ params: { projectId } }) => {
    const product = products.first({ projectId })
    return product
      ? {
          salesProductInfo: { productName: product.productName, productType: product.productType },
          ifBinding: product.userId > 0,
        }
      : { salesProductInfo: null, ifBinding: false }
  })

  get('app/veltoproject/bindingSalesProduct/:projectId', ({ user, params: { projectId } }) => {
    // The client repeats the request if it didn't receive the response.
    const product = products.first({ projectId, userId: [0, user.id] })
    // The query matches a sale that is unclaimed or already this user's. A repeated request
    // therefore succeeds again, while another account gets `ifSuccess: false` and changes nothing.
    if (product) {
      products.update(product.id, { userId: user.id })
      workspaces.enter(user, { projectType: projectTypes.soldProgramme, applyId: 0, applyNo: projectId })
    }
    return { ifSuccess: !!product }
  })

  desk.queues.push({
    title: '项目销售',
    // These items are the kinds of programme on sale, not pending work. Their `id` is the product
    // type, which `decide` gets back as its first argument.
    waiting: () => Object.entries(soldProgrammes).map(([type, name]) => ({ id: Number(type), title: name, details: '加入链接会以短信发给购买人。' })),
    choices: ['发送加入链接'],
    remark: '购买人的手机号',
    ifAnytime: true,
    ifFinal: true,
    decide(productType, _choice, remark) {
      const tel = remark.trim()
      if (!isMobile(tel))
        throw new Refusal('请填写购买人的手机号')
      // The record is inserted before the SMS goes out, because the link needs its `projectId`: 12
      // random bytes, written as 24 hex characters.
      const { projectId, productName } = products.insert({
        projectId: randomBytes(12).toString('hex'),
        productName: soldProgrammes[productType],
        productType,
        userId: 0,
      })
      outbox.sms(tel, `【Velto简历】邀请你加入「${productName}」，请打开 ${address.link(`/pages/user/projectBinding?projectId=${projectId}`)}`)
    },
  })
}
