import { goBack, replacePage, usePage } from '@/platform/pages'
import { top } from '@/platform/stack'

/** A part of the online resume: a step that leads on to the `next` one, or opened from the home to edit. */
export function useSetup(next: string) {
  const page = usePage()
  const { cvId = '', from } = page.query
  const isEdit = from === 'edit'

  async function goOn() {
    // A second tap leads no further.
    if (page === top.value)
      await (isEdit ? goBack() : replacePage(next, { cvId, from: 'step' }))
  }

  return { cvId, isEdit, button: isEdit ? '完成' : '下一步', goOn }
}
