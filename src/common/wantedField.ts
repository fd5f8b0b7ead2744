import { nextTick, onMounted } from 'vue'
import { useQuery } from '@/platform/pages'

const shownPage = '.page-frame[data-page]'

/** Takes whoever fills in a form to the field that it calls so. */
export function goToField(name: string) {
  const cells = [...document.querySelectorAll<HTMLElement>(`${shownPage} .van-cell`)]
  const field = document.querySelector<HTMLElement>(`${shownPage} [data-field="${name}"]`)
    ?? cells.find(cell => cell.querySelector('.van-cell__title')?.textContent?.trim() === name)
  field?.scrollIntoView({ block: 'center' })
  field?.querySelector<HTMLElement>('input:not([type=radio]), textarea')?.focus()
  return field
}

/**
 * A page that was opened for one of its fields (`field` in its address) begins there, once: the cursor waits, or the
 * choices open.
 */
export function useWantedField() {
  const query = useQuery()
  onMounted(async () => {
    const { field } = query
    delete query.field
    await nextTick()
    const found = field && goToField(field)
    if (found && found.matches('button, .van-cell--clickable'))
      found.click()
  })
}
