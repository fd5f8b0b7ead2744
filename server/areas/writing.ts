import type { User } from '@domain/records'
import type { EntryFacts } from '@domain/writing'
import type { Area } from '../api'
import { payTypes } from '@domain/aiPayment'
import { characterCount } from '@domain/excerpts'
import { orderTypes } from '@domain/money/orders'
import { writingPacks } from '@domain/money/stores'
import { workExperiences } from '@domain/people/workExperience'
import { caseCategories } from '@domain/resumes/cases'
import { cleanHtml, plainLines } from '@domain/richText'
import { emptyFacts, freeDrafts, keywordsIn, lengthWithoutSpaces, longestInstruction, longestOriginal, parseInstruction, polishingPrice } from '@domain/writing'
import { Refusal } from '../refusals'
import { tutorVoucher } from '../services/money/coupons'
import { jobsMeant } from '../services/professions/jobsMeant'
import { ghostwrite } from '../services/writing/ghostwriter'
import { polish } from '../services/writing/polish'
import { recentTexts } from '../services/writing/recentTexts'

/** Whether a text only lost words, as from 我主要负责大概20单。 to 负责约20单. Punctuation and small words don't count. */
function isOnlyShortened(before: string, after: string) {
  const signs = (text: string) => [...text.toLowerCase().replace(/[\s\p{P}约为与]/gu, '')]
  const remaining = signs(after)
  for (const sign of signs(before)) {
    if (sign === remaining[0])
      remaining.shift()
  }
  return !remaining.length
}
/** Whether a draft has nothing but the user's own words. Questions such as 【结果怎样】 don't count. */
function isOwnWords(facts: EntryFacts, text: string) {
  const questions = plainLines(ghostwrite({ ...facts, told: '', keywords: [] })).split('\n')
  const ownLines = plainLines(text).split('\n').filter(line => !questions.includes(line)).join('\n')
  return isOnlyShortened([facts.told, ...facts.keywords].join(), ownLines.replace(/【[^【】]*】|\[[^[\]]*\]/g, ''))
}

/** Help with the descriptions in a resume: drafts from a few facts, and better wording for existing texts. */
export const writing: Area = ({ get, guest, waiting }, { aiTasks, now, orders, sales, store }) => {
  const recentText = recentTexts(store)
  aiTasks.offers('ghostwriting', { name: 'AI帮写', write: ghostwrite, isWorthPaying: (facts, text) => !isOwnWords(facts, text) })
  aiTasks.offers('polishing', {
    name: 'AI简历优化',
    price: polishingPrice,
    prepaidAs: 'ghostwriting',
    write: polish,
    isWorthPaying: ({ html }, text) => !isOnlyShortened(plainLines(html), plainLines(text)),
  })

  sales.open(orderTypes.aiWriting, {
    product: goodsId => writingPacks.find(pack => pack.goodsId === goodsId),
    grant(user, order) {
      const { uses } = writingPacks.find(pack => pack.goodsId === order.goodsId)!
      orders.recordGranted(order, { rightId: aiTasks.grant(user, 'ghostwriting', uses).id })
    },
    revoke: (_, { granted }) => aiTasks.revokeUses(granted?.rightId),
    vouchers: () => [tutorVoucher(5)],
    details: () => ({ orderType: orderTypes.aiPoint }),
  })

  /** The number of the user's prepaid uses, and the payment with one of them. They are spent before AI points. */
  const prepaidUsesOf = (user: User) => {
    const { userEquityNum, userEquityId } = aiTasks.paymentOptions(user, 'ghostwriting')
    const payment = userEquityId ? { payType: payTypes.prepaid, payLinkId: userEquityId } : undefined
    return { num: userEquityNum, payment }
  }
  const isFree = (user: User) => {
    const midnight = new Date(now()).setHours(0, 0, 0, 0)
    return user.ifMember ? aiTasks.countRuns(user, 'ghostwriting', midnight) < freeDrafts.members : aiTasks.countRuns(user, 'ghostwriting') < freeDrafts.others
  }

  get('app/common/checkCvAINumFromApp', ({ user }) => ({ ifCanUse: isFree(user) || prepaidUsesOf(user).num > 0, ifMember: user.ifMember }))
  for (const path of ['app/common/checkCvAINumFromAppV2', 'app/common/getCvAINumFromAppV2'] as const) {
    get(path, ({ user }) => {
      const residueAiNum = prepaidUsesOf(user).num + Math.floor(user.aiRefuelNum / polishingPrice)
      return { ifCanUse: residueAiNum > 0, residueAiNum }
    })
  }

  waiting.post('app/common/aIGhostwritingV2', async ({ user, body }) => {
    const { original, jobName, workYear, keywords } = body
    const instruction = body.question || original
    const entry = parseInstruction(instruction)
    if (Math.max(characterCount(original), characterCount(entry.told)) > longestInstruction)
      throw new Refusal(`最多${longestInstruction}字`)
    // The instruction that the user has seen and confirmed takes precedence over the other fields.
    const facts = {
      ...entry,
      jobName: entry.jobName || jobName,
      workYear: entry.workYear || workYear,
      keywords: (entry.keywords.length ? entry.keywords : keywordsIn(keywords)).slice(0, 20),
      ...aiTasks.isByModel('ghostwriting') && { instruction },
    }
    function pay() {
      const payment = isFree(user) ? {} : prepaidUsesOf(user).payment
      if (!payment && user.ifMember)
        throw new Refusal('每日仅限使用10次AI助手，请明日再试!')
      if (!payment)
        throw new Refusal('AI助手为会员功能，体验次数已用尽!', 403)
      return payment
    }
    const write = () => aiTasks.generate('ghostwriting', user, facts, pay)
    const writingInfo = await recentText('ghostwriting', user, facts, write, text => !isOwnWords(facts, text))
    return { writingInfo, ifChanged: !isOwnWords(facts, writingInfo) }
  })

  waiting.post('app/common/aIOptimizationV2', async ({ user, body }) => {
    const html = cleanHtml(body.original.slice(0, 20_000))
    const length = lengthWithoutSpaces(html)
    if (!length || length > longestOriginal)
      throw new Refusal(length ? `最多${longestOriginal}字，现在有${length}字` : '请输入要优化的文本')
    function pay() {
      const { payment } = prepaidUsesOf(user)
      if (!payment && user.aiRefuelNum < polishingPrice)
        throw new Refusal('AI点数已用尽，前往购买AI点数!', 403)
      return payment
    }
    const write = () => aiTasks.generate('polishing', user, { html }, pay)
    const writingInfo = await recentText('polishing', user, { html }, write, text => !isOnlyShortened(plainLines(html), plainLines(text)))
    return { writingInfo, ifChanged: plainLines(writingInfo) !== plainLines(html) }
  })

  get('common/cvModuleCases/getCvModuleCasesByParentIdFromAI/:id', ({ params }) => ({
    moduleCases: caseCategories(Number(params.id)).map(({ name }) => ({ name })),
  }))

  /** Ready-made drafts for the most wanted jobs. They contain only questions, as the user hasn't said anything yet. */
  guest.get('common/newjobthree/getJobThreeAiWritingByParams', ({ query: { jobName = '', workYear = '' } }) => {
    const isReady = jobsMeant(jobName)[0]?.hot && workExperiences.includes(workYear)
    return { jobThreeAiWriting: isReady ? { aiWriting: ghostwrite({ ...emptyFacts, section: 'practice', jobName, workYear }) } : null }
  })
}
