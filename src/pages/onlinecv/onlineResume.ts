import { ref } from 'vue'
import { lastSeen, loadBasic, loadResume } from '@/common/resumes/editSession'
import { loadSession } from '@/common/session'
import { useQuery } from '@/platform/pages'

/** The online resume that the page's address names. What belongs to the account comes with the session. */
export function useOnlineResume() {
  const { cvId = '' } = useQuery()
  const kept = lastSeen(cvId)
  const resume = ref(kept.resume)
  const basic = ref(kept.basic)

  async function load() {
    const [loaded, person] = await Promise.all([loadResume(cvId), loadBasic(cvId), loadSession()])
    resume.value = loaded
    basic.value = person
  }

  return { cvId, resume, basic, load }
}
