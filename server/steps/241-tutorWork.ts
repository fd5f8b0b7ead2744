import type { CvBasic, Flag, ServiceItem, ServiceStep } from '@domain/records'
import type { Step } from '.'
import { addDays, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { marked } from '@domain/marked'
import { frozenDays } from '@domain/money/earnings'
import { orderTypes } from '@domain/money/orders'
import { daysToConfirm, endOfTalk, isQuestion, isResume, isTalk, talkTime } from '@domain/tutors/items'
import { noChoice, noCustomer } from '@domain/tutors/orderForm'
import { blankItem } from '../services/tutors/work'
import { remarksOf, resumeOf, revised, versions } from './texts/tutorRevisions'
import texts from './texts/tutorWork.md?raw'

/** Services had no history at first. */
export const change: Step = ({ work }) => {
  work.records.find().filter(({ steps }) => !steps).forEach(item => work.records.note(item, { steps: [] }))
}

/**
 * A sample student and what she has bought from three tutors, in every state there is. The marks of the text: `^` a
 * fact of hers, `#` a service, `?` what she asks or wishes, `@` an event, `=` the answer to a question, `>` and `<`
 * what she and the tutor wrote, `*` what she took along, `!` her evaluation, `+` the reply. A time is counted in days
 * or hours from today.
 */
export const fill: Step = (services) => {
  const {
    advice,
    consultations,
    deadlines,
    earnings,
    evaluations,
    market,
    now,
    orders,
    resumes,
    tutors,
    tutorSales,
    users,
    work,
  } = services
  const start = now()
  const time = (text: string) => {
    const [count, clock] = text.split(' ')
    return clock
      ? `${formatDate(addDays(start, Number(count)))} ${clock}:00`
      : formatLongDate(new Date(start.getTime() + Number.parseInt(count) * 3_600_000))
  }

  const placeOf = (text: string) => ({
    gmtReservation: time(text).slice(0, 10),
    reservationStart: time(text).slice(11, 16),
  })

  const facts = Object.fromEntries(marked(texts, '^').map(({ fields: [key, value] }) => [key, value]))
  const { name: userName, phone: tel, email } = facts
  // A real user may have the number.
  const buyer = users.create({
    tel: users.by({ tel }) ? '' : tel,
    email,
    userName,
    nickName: `${facts.nickName}（示例）`,
    gender: 2,
    hometown: facts.home,
  })
  // Both sides can be looked at.
  const vivian = tutors.records.first({ tutorNameEn: 'Vivian' })!
  const vivianTel = '13800000036'
  if (!users.by({ tel: vivianTel }))
    users.records.update(vivian.userId!, { tel: vivianTel })

  const person: Partial<CvBasic> = { name: userName, phone: tel, email, gender: 2, nowCityName: facts.city }
  const revisions = new Map(revised.map(text => [text.fields[0], text]))
  const cameResumes = new Map([...revisions].filter(([, text]) => text.below('~').length).map(([number, text]) => {
    const resumeName = text.fields[3] === 'en' ? 'Customer Success' : '海外用户运营'
    return [number, resumes.create(buyer, resumeOf(text, 'came', person), { resumeName })]
  }))
  cameResumes.forEach(resume => advice.check(resume))

  for (const { fields, below } of marked(texts, '#', '? @ = > < * ! +')) {
    const [number, tutorNameEn, serviceName, status, paid, targetPosition = '', targetIndustry = '', faster] = fields
    const tutor = tutors.records.first({ tutorNameEn })!
    const offer = market.offersOf(tutor).find(one => one.serviceName === serviceName)!
    const serviceStatus = Number(status) as ServiceItem['serviceStatus']
    const events = below('@').map(({ fields: [at, what, value = '', ...more] }) => ({ gmt: time(at), what, value, more }))
    const event = (what: string) => events.findLast(one => one.what === what)
    const gmtPay = event('paid')!.gmt
    const created = { gmtCreate: gmtPay, gmtModify: gmtPay }

    const { serviceFixedId, serviceType, serviceFrom, extent, consultNum, id: serviceId } = offer
    const text = revisions.get(number)
    const resume = cameResumes.get(number) ?? cameResumes.get(serviceName.startsWith('英文') ? '6' : '2')!
    const booked = event('booked')
    const source = text?.below('~').length ? '' : text?.below('##')[0].below('-').map(({ fields }) => fields[1]).join('\n\n') ?? ''
    const remark = [below('?')[0].fields[0], source].filter(Boolean).join('\n\n')
    const service = {
      ...noChoice,
      ...{ serviceId, serviceFixedId, serviceName, serviceType, extent, consultNum },
      ...booked && placeOf(booked.value),
      ifExpedited: (faster ? 1 : 0) as Flag,
      servicePrice: Number(paid),
      tutorDeserveFee: Math.round(Number(paid) * tutorSales.rate(tutor, buyer)),
      userSubmitCvId: isResume(offer) ? resume.id : 0,
    }
    const { id: orderId } = tutorSales.records.insert({
      ...created,
      userId: buyer.id,
      tutorId: tutor.id,
      serviceType: isQuestion(offer) ? 2 : 1,
      services: [{ ...service, serviceFrom }],
      customer: {
        ...noCustomer,
        userName,
        userPhone: tel,
        workYear: Number(facts.workYear),
        targetIndustry,
        targetPosition,
        submitCvId: isQuestion(offer) ? 0 : resume.id,
        remark,
      },
      images: [],
      orderFee: Number(paid),
      shareUserId: 0,
      ifFirstOrderDiscount: 0,
    })

    const fee = Number(paid) * 100
    const refused = event('refused')
    const cameBack = event('refunded')
    const order = orders.records.insert({
      ...created,
      userId: buyer.id,
      orderType: orderTypes.tutorService,
      goodsId: orderId,
      goodsName: `${tutorNameEn} · ${serviceName}`,
      orderFee: fee,
      reducedFee: 0,
      totalFee: fee,
      couponsId: 0,
      outTradeNo: gmtPay.replace(/\D/g, '') + number.padStart(6, '0'),
      gmtPay,
      status: cameBack ? -2 : 1,
      ...cameBack && { refundReason: refused ? `导师已拒绝回答：${refused.value}` : '导师超时未回答' },
    })

    const steps = events.flatMap(({ gmt, what, value, more: [by, note] }, index): ServiceStep[] => {
      if (what === 'booked')
        return [{ gmt, what, by: by === 'tutor' ? 'tutor' : 'buyer', value: talkTime(placeOf(value)), note }]
      if (what === 'delivered' || what === 'opened' || what === 'done')
        return [{ gmt, what, by: 'tutor', value }]
      // Whoever didn't name the time agrees to it.
      if (what === 'agreed')
        return [{ gmt, what, by: events.slice(0, index).findLast(one => one.what === 'booked')!.more[0] === 'tutor' ? 'buyer' : 'tutor' }]
      if (what === 'closed' || what === 'paid')
        return [{ gmt, what, by: 'buyer' }]
      return what === 'returned' ? [{ gmt, what, by: 'buyer', note: value }] : []
    })
    const answer = below('=')[0]?.fields
    const done = event('done')
    const confirmed = done && formatLongDate(addDays(new Date(parseLongDate(done.gmt)), daysToConfirm))
    const ends = event('ends') ? time(event('ends')!.value) : confirmed ?? ''
    const item = work.records.insert({
      ...blankItem,
      ...service,
      ...created,
      orderId,
      userId: buyer.id,
      tutorId: tutor.id,
      serviceStatus,
      submitCvId: isQuestion(offer) ? 0 : work.frozen(resume.id, buyer),
      gmtAutoConfirmService: ends,
      ...isTalk(offer) && { gmtEndService: endOfTalk(service), ifTimeConfirmed: event('agreed') ? 1 as const : 0 as const },
      ...!isQuestion(offer) && event('due') && { gmtEndService: time(event('due')!.value) },
      ...isQuestion(offer) && {
        question: remark,
        gmtAnswerUntil: time(event('due')!.value),
        answerQuestion: answer?.[1] ?? '',
        refuseReason: refused?.value ?? '',
      },
      steps,
    })
    if (serviceStatus === -1 || serviceStatus === -11)
      item.gmtAnswerUntil && deadlines.set('order', order.id, new Date(parseLongDate(item.gmtAnswerUntil)))
    else if ((serviceStatus === 0 || serviceStatus === 1) && ends)
      deadlines.set('serviceItem', item.id, new Date(parseLongDate(ends)))

    const takeaway = below('*').map(({ fields }) => fields[0]).join('\n')
    const delivered = events.filter(({ what }) => what === 'delivered')
    const results = text
      ? delivered.map(({ gmt }, index) => {
          const version = versions[index + 1]
          const kept = { resumeName: resume.resumeName, delFlag: 0 as const }
          const resumeId = isResume(offer) ? resumes.create(buyer, resumeOf(text, version, person), kept).id : 0
          const letter = resumeId ? '' : text.below('##')[0].below('+').map(({ fields }) => fields[1]).join('\n\n')
          return { gmtCreate: gmt, resumeId, text: letter, remarks: remarksOf(text, version) }
        })
      : takeaway ? [{ gmtCreate: (done ?? event('opened'))!.gmt, resumeId: 0, text: takeaway, remarks: [] }] : []
    results.forEach(result => work.results.insert({ ...result, serviceItemId: item.id }))
    const latest = results.at(-1)
    if (latest)
      work.records.note(item, { tutorSubmitCvId: latest.resumeId, tutorSendEmail: latest.text })

    const said = (mark: string, sendUserId: number, receiveUserId: number) =>
      below(mark).map(({ fields: [at, sendContent] }) => ({
        gmtCreate: time(at),
        relateServiceId: item.id,
        sendUserId,
        receiveUserId,
        sendContent,
        type: 0 as const,
        ifRead: 1 as const,
      }))
    const talk = [...said('>', buyer.id, tutor.userId!), ...said('<', tutor.userId!, buyer.id)]
    consultations.messages.insertAll(talk.sort((a, b) => a.gmtCreate.localeCompare(b.gmtCreate)))

    const closed = event('closed')
    if (closed) {
      earnings.add({ id: tutor.userId! }, {
        serviceType: 0,
        serviceName,
        outTradeNo: order.outTradeNo,
        orderDeserveFee: item.tutorDeserveFee,
        gmtCreate: closed.gmt,
        gmtRelease: formatLongDate(addDays(new Date(parseLongDate(closed.gmt)), frozenDays)),
      })
    }
    const [evaluation] = below('!')
    if (evaluation) {
      const [at, stars, , userEvaluation] = evaluation.fields
      evaluations.records.insert({
        about: `tutor-${tutor.id}`,
        goodsName: serviceName,
        orderId: order.id,
        serviceItemId: item.id,
        userId: buyer.id,
        userName: '',
        userScore: Number(stars),
        userEvaluation,
        ifAnonymous: 0,
        gmtEvaluation: time(at),
        reply: below('+')[0]?.fields[1] ?? '',
      })
    }
  }
}
