import type { CvBasic, Resume } from '@domain/records'
import { withStyle } from '@domain/resumes/paper/style'
import { useDebounceFn } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { loadBasic, loadResume } from '@/common/resumes/resumeCache'
import { http } from '@/common/service'
import { message, toast } from '@/platform/dialogs'
import { Refused } from '@/platform/errors'
import { onHide, onUnload } from '@/platform/pages'
import { useOnePage } from './onePage'

/**
 * A resume whose style the user changes. Each change is shown at once, and sent to the server after a short delay. If
 * the connection fails, it is sent again with the next change.
 */
export function useRestyling(resumeId: string) {
  const resume = shallowRef<Resume>()
  const basic = shallowRef<CvBasic | null>(null)
  /** Whether the resume couldn't be loaded, so that there is nothing to show. */
  const failed = ref(false)

  let unsaved: Partial<Resume> = {}
  /** Changes since the last request for the resume. Its response may not contain them. */
  let recentChanges: Partial<Resume> = {}

  async function load(isRefused = false) {
    recentChanges = { ...unsaved }
    failed.value = false
    try {
      const [loaded, person] = await Promise.all([loadResume(resumeId), loadBasic(resumeId)])
      if (loaded && person) {
        basic.value = person
        resume.value = withStyle({ ...loaded, ...recentChanges })
        // If the font size was too large for the font, also corrects it on the server.
        if (loaded.fontSize > resume.value.fontSize && loaded.ifUsable !== 0 && !isRefused)
          change({})
      }
    }
    finally {
      failed.value = !resume.value
    }
  }

  async function send() {
    while (Object.keys(unsaved).length) {
      const sent = unsaved
      unsaved = {}
      try {
        await http.post('app/cv/updateResumeEntity', { id: Number(resumeId), ...sent })
      }
      catch (fault) {
        if (!(fault instanceof Refused)) {
          unsaved = { ...sent, ...unsaved }
          throw fault
        }
        message(fault.message)
        await load(true)
        return false
      }
    }
    return true
  }

  let sending: Promise<boolean> | undefined
  /** Saves all changes now, for actions that need them on the server. Returns whether the server has accepted them. */
  const save = () => sending ??= send().finally(() => sending = undefined)
  const saveSoon = useDebounceFn(save, 250)
  onHide(save)
  onUnload(save)

  function change(chosen: Partial<Resume>) {
    resume.value = withStyle({ ...resume.value!, ...chosen })
    // The new font may only allow a smaller size.
    const settings = { ...chosen, fontSize: resume.value.fontSize }
    Object.assign(recentChanges, settings)
    Object.assign(unsaved, settings)
    void saveSoon()
  }

  async function orderByTimeDesc() {
    // Reloads after a failure, too, as only the response may have got lost.
    await http.change('app/orderByTimeDesc/:id', { id: resumeId }).finally(load)
    toast('已按时间倒序排列')
  }

  return { resume, basic, failed, load, change, save, onePage: useOnePage(resume, change), orderByTimeDesc }
}
