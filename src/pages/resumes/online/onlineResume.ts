import { ref } from 'vue'
import { lastSeen, loadBasic, loadResume } from '@/common/resumes/editSession'
import { loadSession } from '@/common/session'
import { Cancelled } from '@/platform/faults'
import { useNavigation, usePage } from '@/platform/pages'

/** The online resume that the page's address names. What belongs to the account comes with the session. */
export function useOnlineResume() {
  const { query: { cvId = '' }, route: { path } } = usePage()
  const { replacePage } = useNavigation()
  const kept = lastSeen(cvId)
  const resume = ref(kept.resume)
  const basic = ref(kept.basic)

  async function load() {
    const [loaded, person, { user }] = await Promise.all([loadResume(cvId), loadBasic(cvId), loadSession()])
    // Another device has made another one the online resume.
    if (loaded && !loaded.ifOnline && user?.onlineCvId) {
      void replacePage(`/${path}`, { cvId: user.onlineCvId })
      throw new Cancelled('this is no longer the online resume')
    }
    resume.value = loaded
    basic.value = person
  }

  return { cvId, resume, basic, load }
}
