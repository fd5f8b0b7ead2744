import type { ShownServiceItem } from '@domain/records'
import { shallowRef } from 'vue'
import { onNews } from '@/common/live'
import { http } from '@/common/service'
import { onShow, useQuery } from '@/platform/pages'

/** The paid service that a page is about: anew whenever it shows, and as soon as the other side has done something. */
export function useServiceItem() {
  const { serviceId = '' } = useQuery()
  const item = shallowRef<ShownServiceItem>()
  async function load() {
    const path = 'app/serviceorder/tutor/getTutorRelateServiceByServiceId/:id'
    item.value = (await http.get(path, { id: serviceId })).userOrderRelateService
  }
  onShow(load)
  onNews(`service-${serviceId}`, load)
  return { item, load }
}
