import type { ListedServiceItem, ShownServiceItem, Side } from '@domain/records'
import { closedFlag } from '@domain/people/closedAccount'
import { endOfMeeting, lessonType } from '@domain/tutors/items'
import { shallowRef } from 'vue'
import { onServerChange } from '@/common/liveUpdates'
import { http } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { ask } from '@/platform/dialogs'
import { onShow, useQuery } from '@/platform/pages'

/** Whether the user is the buyer or the tutor of a paid service. The session must be loaded before. */
export const sideOf = ({ userId }: Pick<ListedServiceItem, 'userId'>): Side =>
  session.user && userId === session.user.id ? 'buyer' : 'tutor'

/** Whether the buyer has closed their account. */
export const hasLeft = ({ relateUserInfo }: Pick<ListedServiceItem, 'relateUserInfo'>) => relateUserInfo?.ifLogOff === closedFlag

/** Waits for a request, and for the session that `sideOf` needs. */
export async function forUser<Reply>(request: Promise<Reply>) {
  const [reply] = await Promise.all([request, session.user ?? loadSession()])
  return reply
}

type Time = Pick<ListedServiceItem, 'gmtReservation' | 'reservationStart'>
const startOf = ({ gmtReservation, reservationStart }: Time) => `${gmtReservation} ${reservationStart}:00`

/** Asks the tutor to confirm a time. Tells them if they have another appointment then. */
export async function askForTime(item: ListedServiceItem, time: Time) {
  const ends = endOfMeeting({ extent: '', ...item, ...time })
  const { userServiceOrderTaskList: day } = await http.get('app/serviceorder/tutor/userServiceWechatTaskList', { chooseDate: time.gmtReservation })
  const other = day.find(entry => startOf(entry) < ends && (entry.serviceType === lessonType
    ? startOf(time) < startOf({ ...entry, reservationStart: entry.reservationEnd })
    : entry.id !== item.id && entry.serviceTimeConfirm && startOf(time) < entry.gmtEndService))
  const conflictNote = other ? `${other.reservationStart}您还有${[other.serviceName, other.userOrderRelateInfoEntity.userName].filter(Boolean).join(' · ')}。` : ''
  return ask(`${conflictNote}确定已与学员确认服务时间？`)
}

/** The paid service of a page. It is loaded whenever the page is shown, and after each change by the other side. */
export function useServiceItem({ isQuestion = false } = {}) {
  // Links to the page for a meeting's time use another parameter.
  const { serviceItemId = '', serviceId = serviceItemId } = useQuery()
  const item = shallowRef<ShownServiceItem>()
  const path = isQuestion
    ? 'app/serviceorder/tutor/getChatServiceInfoById/:id'
    : 'app/serviceorder/tutor/getTutorRelateServiceByServiceId/:id'
  let lastRequest = 0
  let lastShown = 0
  async function load() {
    const request = ++lastRequest
    const { userOrderRelateService } = await forUser(http.get(path, { id: serviceId }))
    // An older reply that arrives late must not replace a newer one.
    if (request < lastShown)
      return
    lastShown = request
    item.value = userOrderRelateService
  }
  onShow(load)
  onServerChange(`service-${serviceId}`, load)
  return { serviceId, item, load }
}
