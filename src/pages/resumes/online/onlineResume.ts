import { ref } from 'vue'
import { cachedResume, loadBasic, loadResume } from '@/common/resumes/resumeCache'
import { loadSession } from '@/common/session'
import { Cancelled } from '@/platform/errors'
import { useNavigation, usePage } from '@/platform/pages'

/** Loads the online resume in the page's URL, and the user's account. */
export function useOnlineResume() {
  const { query: { cvId = '' }, route: { path } } = usePage()
  const { replacePage } = useNavigation()
  const cached = cachedResume(cvId)
  const resume = ref(cached.resume)
  const basic = ref(cached.basic)

  async function load() {
    const [loaded, person, { user }] = await Promise.all([loadResume(cvId), loadBasic(cvId), loadSession()])
    // The online resume has been replaced on another device.
    if (loaded && !loaded.ifOnline && user?.onlineCvId) {
      void replacePage(`/${path}`, { cvId: user.onlineCvId })
      throw new Cancelled('this is no longer the online resume')
    }
    resume.value = loaded
    basic.value = person
  }

  return { cvId, resume, basic, load }
}
