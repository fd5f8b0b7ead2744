import type { CoursePlace } from '@domain/records'
import { isLoggedIn } from '@/common/login'
import { http } from '@/common/service'
import { session } from '@/common/session'
import { storage } from '@/platform/storage'

/** A place that the server hasn't heard of yet, and whose it is: 0 for a guest, who may sign in later. */
interface Unsent extends CoursePlace { courseId: number, playTime: number, userId: number }

declare module '@/platform/storage' {
  interface Keys { coursePlace: Unsent }
}

/** Keeps where one stopped: at once on this device, and on the server for all others. */
export async function keepPlace(place: Omit<Unsent, 'userId'>) {
  const kept = { ...place, userId: session.user?.id ?? 0 }
  storage.set('coursePlace', kept)
  if (!isLoggedIn())
    return
  await http.post('app/course/onlinecourseinfo/saveVideoTimeV2', place)
  if (storage.get('coursePlace') === kept)
    storage.remove('coursePlace')
}

/** What this device still knows better than the server: of a guest who has signed in since, or without a connection. */
export function unsentPlace(courseId: number) {
  const place = storage.get('coursePlace')
  return place && place.courseId === courseId && (!place.userId || place.userId === session.user?.id) ? place : undefined
}
