import type { CourseInfo, CoursePlace } from '@domain/records'
import { parseLongDate } from '@domain/dates'
import { isLoggedIn } from '@/common/login'
import { http } from '@/common/service'
import { session } from '@/common/session'
import { ConnectionFault } from '@/platform/faults'
import { storage } from '@/platform/storage'

interface Place extends CoursePlace { courseId: number, playTime: number }
/** A place that the server hasn't heard of yet, and whose it is: 0 for a guest, who may sign in later. */
interface Unsent extends Place { userId: number, at: number }

declare module '@/platform/storage' {
  interface Keys { coursePlace: Unsent }
}

let underway: Unsent | undefined
async function send(place: Unsent) {
  const { userId: _, at: __, ...sent } = place
  underway = place
  try {
    await http.post('app/course/onlinecourseinfo/saveVideoTimeV2', sent)
    if (storage.get('coursePlace') === place)
      storage.remove('coursePlace')
  }
  finally {
    if (underway === place)
      underway = undefined
  }
}

/** What waits here about a course, of this user or of a guest who may be them. */
function unsentOf(courseId: number) {
  const kept = storage.get('coursePlace')
  const isTheirs = kept && kept.courseId === courseId && (!kept.userId || kept.userId === session.user?.id)
  return isTheirs ? kept : undefined
}

/** Keeps where one stopped: at once on this device, and on the server for all others. */
export async function keepPlace(place: Place) {
  const before = unsentOf(place.courseId)
  // What was watched without a connection counts, too.
  const playTime = place.playTime + (before && before !== underway ? before.playTime : 0)
  const kept = { ...place, playTime, userId: session.user?.id ?? 0, at: Date.now() }
  storage.set('coursePlace', kept)
  if (!isLoggedIn())
    return
  await send(kept).catch((fault) => {
    // A film that has loaded plays on in a tunnel: its place waits here, and nobody hears of it every few seconds.
    if (!(fault instanceof ConnectionFault))
      throw fault
  })
}

/**
 * Where to go on: this device may know better than the server, of a guest who has signed in since, or without a
 * connection. Then the server hears of it.
 */
export function placeIn({ id, onlineCourseUser }: CourseInfo): CoursePlace | null {
  const kept = unsentOf(id)
  if (!kept || (onlineCourseUser && parseLongDate(onlineCourseUser.gmtStudy) > kept.at))
    return onlineCourseUser
  if (isLoggedIn())
    send(kept).catch(() => {})
  return kept
}
