import type { ListedServiceItem, ShownServiceItem, Side } from '@domain/records'
import { endOfTalk } from '@domain/tutors/items'
import { shallowRef } from 'vue'
import { onServerChange } from '@/common/liveUpdates'
import { http } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { ask } from '@/platform/dialogs'
import { onShow, useQuery } from '@/platform/pages'

/** On which side of a paid service the user is, once they are known: whoever hasn't bought it works on it. */
export const sideOf = ({ userId }: Pick<ListedServiceItem, 'userId'>): Side =>
  session.user && userId === session.user.id ? 'buyer' : 'tutor'

/** Nobody is there any more who reads what their tutor writes. */
export const hasLeft = ({ relateUserInfo }: Pick<ListedServiceItem, 'relateUserInfo'>) => relateUserInfo?.ifLogOff === -2

/** What `asked` answers, once it is known who looks. */
export async function forUser<Reply>(asked: Promise<Reply>) {
  const [reply] = await Promise.all([asked, session.user ?? loadSession()])
  return reply
}

type Time = Pick<ListedServiceItem, 'gmtReservation' | 'reservationStart'>
const startOf = ({ gmtReservation, reservationStart }: Time) => `${gmtReservation} ${reservationStart}:00`

/** Before a tutor agrees on a time they read what else they have then: one of two students would wait in vain. */
export async function askForTime(item: ListedServiceItem, time: Time) {
  const ends = endOfTalk({ extent: '', ...item, ...time })
  const { userServiceOrderTaskList: day } = await http.get('app/serviceorder/tutor/userServiceWechatTaskList', { chooseDate: time.gmtReservation })
  const other = day.find(one => startOf(one) < ends && (one.serviceType === 11
    ? startOf(time) < startOf({ ...one, reservationStart: one.reservationEnd })
    : one.id !== item.id && one.serviceTimeConfirm && startOf(time) < one.gmtEndService))
  const taken = other ? `${other.reservationStart}您还有${[other.serviceName, other.userOrderRelateInfoEntity.userName].filter(Boolean).join(' · ')}。` : ''
  return ask(`${taken}确定已与学员确认服务时间？`)
}

/** The paid service that a page is about: anew whenever it shows, and as soon as the other side has done something. */
export function useServiceItem({ isTalk = false } = {}) {
  // Where its time is set, links call it an item.
  const { serviceItemId = '', serviceId = serviceItemId } = useQuery()
  const item = shallowRef<ShownServiceItem>()
  const path = isTalk
    ? 'app/serviceorder/tutor/getChatServiceInfoById/:id'
    : 'app/serviceorder/tutor/getTutorRelateServiceByServiceId/:id'
  let asked = 0
  let shown = 0
  async function load() {
    const mine = ++asked
    const { userOrderRelateService } = await forUser(http.get(path, { id: serviceId }))
    // An older answer that comes last would take back what was written since.
    if (mine < shown)
      return
    shown = mine
    item.value = userOrderRelateService
  }
  onShow(load)
  onServerChange(`service-${serviceId}`, load)
  return { serviceId, item, load }
}
