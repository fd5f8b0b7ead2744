/*
 * Takes promoters from application to commission. A user fills in details, submits accounts and
 * chooses a commission model, all through one route, and the staff decide in a desk queue.
 * Approved promoters can then list items, fetch posters with their own link and follow their
 * income. Handlers for items, posters and income call `checkPromoter` first. The staff can later
 * withdraw the role, and any faked rewards with it.
 */
import type { Income, Invitee, KolRebateRecord, Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { referralIncomeTypes } from '@domain/money/earnings'
import { orderTypes } from '@domain/money/orders'
import { maskedName } from '@domain/people/maskedName'
import { maskedPhone } from '@domain/people/maskedPhone'
import { commissions, hasModel } from '@domain/promotion/commissions'
import { blankPlatforms, platforms, promoterFields, promoterStates } from '@domain/promotion/promoters'
import { itemPosters } from '../../services/promotion/posters'

const { approved, submitted } = promoterStates
/**
 * Used to recognise commissions on tutor bookings, whose names are hidden from promoters.
 */
const forTutors = commissions[orderTypes.tutorService]!

/** Promoters: their application, links, posters and commissions. */
export const promotersArea: Area = ({ get, post, waiting }, services) => {
  const { desk, earnings, files, invitations, messages } = services
  const { printer, promotedItems, promoters, roles, users } = services

  get('app/kol/kolapply/infoByUserId', ({ user }) => ({ entity: promoters.application(user) ?? null }))

  post('app/kol/kolapply/apply', ({ user, body }) => {
    // One route serves three steps, told apart by the fields sent. A model wins over everything
    // else, then `applyState` submits the accounts, and otherwise only the details are saved. The
    // details are taken out here so that `accounts` holds just the remaining fields. Blank
    // platforms are spread first, so an account that isn't sent is submitted as blank.
    const { applyState, chareModel, name = '', phone = '', wechat = '', title = '', ...accounts } = body
    if (chareModel)
      promoters.chooseModel(user, chareModel)
    else if (applyState)
      promoters.submit(user, { ...blankPlatforms, ...accounts })
    else
      promoters.saveDetails(user, { name, phone, wechat, title })
  })

  get('app/kol/withdrawalRecore/getAllKolRebate', ({ user }) => {
    promoters.checkPromoter(user)
    return { allKolRebate: earnings.rewards(user) }
  })

  // `id` and `gmtCreate` belong to the invitation, not to the invited user. Names and phone
  // numbers leave the server masked, and a user who no longer exists is shown with empty fields.
  function invitee({ id, userId, gmtCreate }: Stored & { userId: number }): Invitee {
    const { headImg = '', userName = '', nickName = '', tel = '' }: Partial<User> = users.get(userId) ?? {}
    return { id, gmtCreate, headImg, userName: maskedName(userName || nickName), tel: maskedPhone(tel) }
  }
  for (const path of ['app/kol/withdrawalRecore/getInviteByPage', 'app/user/getInviteFriendsQueryPage'] as const) {
    get(path, ({ user, query }) => ({
      page: invitations.records.page({ inviterId: user.id }, query, { show: invitee }),
    }))
  }

  get('app/kol/withdrawalRecore/getKOLRebateList', ({ user, query }) => {
    promoters.checkPromoter(user)
    const show = ({
      id,
      serviceType,
      serviceName,
      orderDeserveFee,
      gmtCreate,
      gmtRelease,
    }: Income): KolRebateRecord => ({
      id,
      commissionType: serviceType,
      // Promoters mustn't see which tutor a friend has booked, as it may be a psychologist.
      goodsName: serviceType === forTutors.serviceType ? '' : serviceName,
      commissionAmount: orderDeserveFee,
      gmtOrderCreate: gmtCreate,
      status: earnings.statusOf({ gmtRelease, orderDeserveFee }),
    })
    // Restricts the list to income from referrals, so that other income of the same user doesn't
    // appear as commission.
    const ofUser = { userId: user.id, serviceType: referralIncomeTypes }
    return { kOLRebateList: earnings.incomes.page(ofUser, query, { show }) }
  })

  get('app/activity/promoteinfo/getPromoteListByType/:type', ({ user, params }) => {
    promoters.checkPromoter(user)
    return { list: promotedItems.list(user, Number(params.type)) }
  })

  // Only checks that the user is a promoter. `getSharePoster` creates the posters.
  get('app/activity/promoteinfo/createSharePoster', ({ user }) => promoters.checkPromoter(user))

  waiting.get('app/activity/promoteinfo/getSharePoster/:id', async ({ user, params: { id }, site, caller }) => {
    promoters.checkPromoter(user)
    const shareUrl = promotedItems.link(user, id, site)
    const drawings = itemPosters(promotedItems, user, id, shareUrl)
    // The posters are drawn at the same time, but `Promise.all` keeps the order of `drawings`. The
    // first is therefore always `sharePoster`, and if there is only one, `sharePosterTwo` is
    // undefined.
    const pictures = await Promise.all(drawings.map(drawing => printer.drawing(drawing, caller)))
    const [sharePoster, sharePosterTwo] = pictures.map(picture => files.storeTemporary(picture, 'poster.png', user).url)
    const promoteInfo = { ...promotedItems.get(user, id), promoteCopywritingList: promotedItems.copywriting(id) }
    return { promoteUser: { sharePoster, sharePosterTwo, shareUrl }, promoteInfo }
  })

  desk.queues.push({
    title: '推广大使申请',
    // Lists only the platforms that the applicant filled in. The one under `platformOther` is
    // labelled with the name that the applicant gave it.
    waiting: (byId, limit) => promoters.records.find({ applyState: submitted, ...byId }, limit).map(applicant => ({
      id: applicant.id,
      title: applicant.name,
      details: [
        ...promoterFields.map(({ field, label }) => `${label}：${applicant[field as 'name']}`),
        ...platforms.filter(({ field }) => applicant[field])
          .map(({ field, name }) => `${field === 'platformOther' ? applicant.platformName : name}：${applicant[field]}`),
      ].join('\n'),
    })),
    choices: ['通过', '不通过'],
    decide(id, choice, reason) {
      const isApproved = choice === '通过'
      // Decides first and notifies afterwards. The returned `chareModel` shapes the message:
      // without a model, the new promoter is told to choose one before fetching posters.
      const { userId, chareModel } = promoters.decide(id, isApproved, reason)
      if (isApproved)
        messages.notify(userId, '您已成为推广大使', `${hasModel(chareModel) ? '现在' : '先选一种分佣模式，选好'}就可以领取海报。`, '/pages/kol/center')
      else
        messages.notify(userId, '推广大使申请未通过', `修改以后可以再次申请。${reason}`, '/pages/kol/applyResult')
    },
  })

  // Both the label of the input and the key of its answer, so the two uses below must share this
  // constant.
  const faked = '靠造假得来的注册奖励（元），不发。造假的购买请退款，佣金会跟着退'
  roles.list({
    title: '推广大使',
    holders: (filter, limit) => promoters.records.find({ applyState: approved, ...filter }, limit),
    nameOf: ({ name }) => name,
    inputs: { [faked]: 'text' },
    choice: '取消资格',
    end(promoter, answers) {
      // A missing or empty answer counts as 0, and the message then leaves out the sentence about
      // withheld rewards. An answer of 20 names 20 yuan.
      const amount = Number(answers[faked] ?? 0)
      // Comes before the role ends, so if withholding throws, the promoter keeps the role and the
      // staff can try again.
      earnings.withhold({ id: promoter.userId }, amount)
      promoters.end(promoter)
      const text = `${amount ? `靠造假得来的${amount}元注册奖励不发。` : ''}钱包里的收益还是您的，解冻以后都能提现。`
      return { title: '推广大使资格已取消', text, page: '/pages/user/purse/purseIndex' }
    },
  })
}
