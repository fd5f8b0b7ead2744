import type { ServiceItem, Side } from '@domain/records'
import type { Provides, Services } from '..'
import { formatDate } from '@domain/dates'
import { endOfMeeting, isMeeting, isUpcoming, meetingTime } from '@domain/tutors/items'
import { calledOff, itemStates } from '@domain/tutors/itemStates'
import { Refusal } from '../../refusals'

declare module '..' {
  interface Services { appointments: Appointments }
}

export const provides: Provides = { appointments: services => new Appointments(services) }

type Booking = Pick<ServiceItem, 'gmtReservation' | 'reservationStart'> & { note?: string }

/** Appointments for meetings, and the calendars of tutors and buyers. */
export class Appointments {
  constructor(private services: Pick<Services, 'store' | 'tutors' | 'tutorWork'>) {}

  /**
   * Sets or changes the time of a meeting. A time that the tutor sets is final, since the tutor has agreed on it with
   * the buyer. A time that the buyer sets must be confirmed by the tutor. Changes aren't counted: `freeChange` in
   * `domain/tutors/texts.ts` promises buyers one free change, and the tutor decides about more.
   */
  book(item: ServiceItem, by: Side, { gmtReservation, reservationStart, note = '' }: Booking) {
    if (!isMeeting(item) || (item.serviceStatus !== itemStates.paid && item.serviceStatus !== itemStates.underway))
      throw new Refusal('现在不能修改服务时间')
    if (!gmtReservation)
      throw new Refusal('请设置服务开始日期')
    if (!reservationStart)
      throw new Refusal('请设置服务开始时间')
    if (!isUpcoming({ gmtReservation, reservationStart }, this.services.store.now()))
      throw new Refusal('请选择将来的时间')
    const time = { gmtReservation, reservationStart }
    const isSame = meetingTime(time) === meetingTime(item)
    const last = item.steps.at(-1)
    // The request was repeated, or the buyer has saved the form without changes.
    if (isSame && ((last?.what === 'booked' && last.by === by && last.note === note) || (by === 'buyer' && !note)))
      return
    const booked = this.services.tutorWork.change(item, {
      ...time,
      gmtEndService: endOfMeeting({ ...item, ...time }),
      // A comment on the agreed time doesn't cancel the agreement.
      ifTimeConfirmed: by === 'tutor' || (isSame && item.ifTimeConfirmed) ? 1 : 0,
    }, { what: 'booked', by, value: meetingTime(time), note })
    const [to, title] = by === 'tutor'
      ? ['buyer', '导师设置了服务时间'] as const
      : ['tutor', isSame ? '学员就服务时间留言' : '学员希望约在新的时间'] as const
    this.services.tutorWork.notify(booked, to, title, `${item.serviceName}：${meetingTime(time)}`)
  }

  /** `seen` is the time that the tutor was shown. Older clients don't send it. */
  confirmTime(item: ServiceItem, seen: Partial<Booking> = {}) {
    if (!item.gmtReservation)
      throw new Refusal('请设置服务开始日期')
    const { gmtReservation = item.gmtReservation, reservationStart = item.reservationStart } = seen
    if (gmtReservation !== item.gmtReservation || reservationStart !== item.reservationStart)
      throw new Refusal(`时间已改为${meetingTime(item)}，请确认新的时间`)
    if (item.ifTimeConfirmed)
      return
    if (!isUpcoming(item, this.services.store.now()))
      throw new Refusal('约定的时间已经过了，请设置新的时间')
    const agreed = this.services.tutorWork.change(item, { ifTimeConfirmed: 1 }, { what: 'agreed', by: 'tutor' })
    this.services.tutorWork.notify(agreed, 'buyer', '导师确认了服务时间', `${item.serviceName}：${meetingTime(item)}`)
  }

  /**
   * A user's calendar for one day, as a buyer and as a tutor: `timed` has the meetings, `open` what is due. For today,
   * `open` has everything that isn't done. `days` are all days with entries.
   */
  tasks(user: { id: number }, day: string) {
    const asTutor = this.services.tutors.records
      .find({ userId: user.id })
      .flatMap(({ id }) => this.services.tutorWork.records.find({ tutorId: id }))
    const items = [...this.services.tutorWork.records.find({ userId: user.id }), ...asTutor].filter(
      ({ serviceStatus }) => !calledOff.includes(serviceStatus),
    )
    const isOpen = ({ serviceStatus }: ServiceItem) => serviceStatus < itemStates.done
    // Meetings belong to the day on which they begin, as they may end after midnight.
    const dueDay = (item: ServiceItem) => isMeeting(item)
      ? item.gmtReservation
      : (item.answerQuestion ? item.gmtAutoConfirmService : item.gmtAnswerUntil || item.gmtEndService).slice(0, 10)
    const timed = items.filter(item => isMeeting(item) && item.gmtReservation === day)
    const isToday = day === formatDate(this.services.store.now())
    return {
      timed: timed.sort((a, b) => a.reservationStart.localeCompare(b.reservationStart)),
      open: items
        .filter(item => !timed.includes(item) && (isToday ? isOpen(item) : dueDay(item) === day))
        .sort((a, b) => (dueDay(a) || '9').localeCompare(dueDay(b) || '9')),
      days: [...new Set(items.filter(item => isOpen(item) || isMeeting(item)).map(dueDay))].filter(Boolean),
    }
  }
}
