import type { CvBasic, Resume } from '@domain/records'
import { fontOf, largestSize } from '@domain/resumes/paper/fonts'
import { withStyle } from '@domain/resumes/paper/style'
import { useDebounceFn } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { API_ORDER_BY_TIMEDESC, API_UPDATE_RESUME_ENTITY } from '@/common/config'
import { loadBasic, loadResume } from '@/common/resumes/editSession'
import { http } from '@/common/service'
import { message, toast } from '@/platform/dialogs'
import { ConnectionFault, Refused } from '@/platform/faults'
import { onHide, onUnload } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { useOnePage } from './onePage'

declare module '@/platform/storage' {
  interface Keys {
    /** Settings of a resume that the server doesn't have yet. */
    [restyled: `restyled.${string}`]: Partial<Resume>
  }
}

const waiting = '网络不给力，修改已存在本机，联网后打开预览就会保存'

/**
 * A resume whose settings change under the finger: each change shows at once, and what has changed follows to the
 * server when the finger rests. Without a connection it waits on the device.
 */
export function useRestyling(resumeId: string) {
  const resume = shallowRef<Resume>()
  const basic = shallowRef<CvBasic | null>(null)

  /** The resume could not be loaded, and there is nothing to show. */
  const failed = ref(false)

  const key = `restyled.${resumeId}` as const
  let unsaved: Partial<Resume> = storage.get(key) || {}
  /** What was changed since the resume was last asked for: its answer may not know it. */
  let recent: Partial<Resume> = {}
  /** The server has refused settings, and the resume was loaded anew: what nobody has chosen isn't sent again then. */
  let isRefused = false

  async function load() {
    recent = { ...unsaved }
    failed.value = false
    try {
      const [loaded, person] = await Promise.all([loadResume(resumeId), loadBasic(resumeId)])
      if (loaded && person)
        show(loaded, person)
    }
    finally {
      failed.value = !resume.value
    }
  }

  function show(loaded: Resume, person: CvBasic) {
    basic.value = person
    const styled = withStyle({ ...loaded, ...recent })
    const { fontSize } = styled
    const fontFamily = fontOf(styled.fontFamily, styled.lang).id
    const largest = largestSize(fontFamily)
    resume.value = { ...styled, fontFamily, fontSize: Math.min(fontSize, largest) }
    if (fontSize > largest && loaded.ifUsable !== 0 && !isRefused)
      change({ fontSize: largest })
    void save()
  }

  let isWaiting = false
  let sending: Promise<boolean> | undefined

  async function send() {
    let agreed = true
    try {
      while (Object.keys(unsaved).length) {
        const sent = unsaved
        const refusal = await http.post(API_UPDATE_RESUME_ENTITY, { id: Number(resumeId), ...sent }).then(
          () => undefined,
          (fault) => {
            if (!(fault instanceof Refused))
              throw fault
            return fault
          },
        )
        unsaved = Object.fromEntries(
          Object.entries(unsaved).filter(([field, value]) => value !== sent[field as keyof Resume]),
        )
        storage.set(key, unsaved)
        if (refusal) {
          agreed = false
          isRefused = true
          message(refusal.message)
          await load()
        }
      }
      isWaiting = false
    }
    catch (fault) {
      if (!(fault instanceof ConnectionFault))
        throw fault
      if (!isWaiting)
        message(waiting, 'warn')
      isWaiting = true
      // Also from another page.
      addEventListener('online', save, { once: true })
    }
    return agreed && !isWaiting
  }

  function save() {
    return sending ??= send().finally(() => sending = undefined)
  }

  /** For what needs the settings on the server: answers whether it has them all. A tap that can't go on says why. */
  async function saved() {
    const knew = isWaiting
    const isDone = await save()
    if (knew && isWaiting)
      message(waiting, 'warn')
    return isDone
  }
  const saveSoon = useDebounceFn(save, 250)

  function change(chosen: Partial<Resume>) {
    const { fontFamily, fontSize } = { ...resume.value!, ...chosen }
    const largest = largestSize(fontFamily)
    const settings = fontSize > largest ? { ...chosen, fontSize: largest } : chosen
    resume.value = { ...resume.value!, ...settings }
    Object.assign(recent, settings)
    unsaved = { ...unsaved, ...settings }
    storage.set(key, unsaved)
    void saveSoon()
  }

  onHide(save)
  onUnload(save)

  async function orderByTimeDesc() {
    // Only the answer may have got lost.
    await http.change(API_ORDER_BY_TIMEDESC, { id: resumeId }).finally(load)
    toast('已按时间倒序排列')
  }

  return { resume, basic, failed, load, change, save: saved, onePage: useOnePage(resume, change), orderByTimeDesc }
}
