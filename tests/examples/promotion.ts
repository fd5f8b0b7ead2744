/*
 * Makes the user both an approved promoter and an ambassador, with an invited friend who has
 * bought something. As both applications are finished, the pages for joining and applying redirect
 * to the centre or the invitation list. Two gift exchanges provide the content for the order and
 * recheck pages.
 */
import type { SubjectExamples } from '.'
import { orderTypes } from '@domain/money/orders'

export default (({ ambassadors, invitations, orders, promoters, orderRefunds, store, users }, user) => {
  promoters.saveDetails(user, { name: '陈小满', phone: '13800000000', wechat: 'xiaoman', title: '' })
  // Saving the details comes first, because the application is looked up here and must exist.
  // Choosing a model follows the approval.
  promoters.decide(promoters.application(user)!.id, true, '')
  promoters.chooseModel(user, 1)
  const application = {
    name: '陈小满',
    school: '南方大学',
    wechatId: 'xiaoman',
    selectDirection: 1,
    resumeId: user.onlineCvId,
    question1: '帮室友改简历',
    question2: '怎样写第一句',
    question3: '三小时',
    advice: '字有点小',
  }
  ambassadors.accept(ambassadors.apply(user, application).id)

  // The friend is credited to the user before placing any orders.
  const friend = users.create({ nickName: '阿杰', tel: '13900000077' })
  invitations.credit(user.id, friend)
  // One order is paid and then refunded, the next one stays paid, so both outcomes occur.
  orderRefunds.refund(orders.pay(orders.create(friend, { orderType: orderTypes.course, goodsId: 1 })))
  orders.pay(orders.create(friend, { orderType: orderTypes.resumeMember, goodsId: 4 }))
  const goods = store.records('giftPack').first({ type: -1 })!
  // Shared by both exchanges: `sent` adds an order id and keeps the empty code, while `code` does
  // the opposite.
  const exchange = { userId: user.id, spend: 30, code: '', orderId: '', address: '', gmtSend: '' }
  const sent = store.records('giftExchange').insert({ ...exchange, mallId: goods.id, orderId: '20260302' })
  const code = store.records('giftExchange').insert({ ...exchange, mallId: store.records('giftPack').first({ type: 0 })!.id, code: '20260302' })

  // These pages take `userDesId`, not the `id` used for the records above.
  const ofUser = { userId: user.userDesId }
  return {
    pages: {
      'pages/kol/share': { distributionId: 'member-1' },
      'pages/activity/receiveMember': { ...ofUser, from: 'kol', memberId: 7 },
      'pages/school-friend/share': ofUser,
      'pages/school-friend/order': { id: goods.id, interalIncomeSpendId: sent.id },
      'pages/school-friend/papersRecheck': { id: code.mallId, interalIncomeSpendId: code.id },
      'pages/school-friend/thElite': { distributionId: 3, userDesId: user.userDesId },
    },
    redirects: {
      'hybrid/html/advertise': 'pages/index/index',
      'pages/kol/join': 'pages/kol/center',
      'pages/kol/applyResult': 'pages/kol/center',
      'pages/kol/chooseModel': 'pages/kol/center',
      'pages/school-friend/joinAmbassador': 'pages/school-friend/inviteList',
      'pages/school-friend/apply': 'pages/school-friend/inviteList',
      'pages/school-friend/applying': 'pages/school-friend/inviteList',
      'pages/school-friend/applyRefuse': 'pages/school-friend/inviteList',
    },
  }
}) satisfies SubjectExamples
