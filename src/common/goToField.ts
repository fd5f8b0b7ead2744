import { nextTick, onMounted } from 'vue'
import { useQuery } from '@/platform/pages'

const visiblePage = '.page-frame[data-page]'

/** Scrolls to the field with this label or `data-field`, and focuses it. */
export function goToField(name: string) {
  const cells = [...document.querySelectorAll<HTMLElement>(`${visiblePage} .van-cell`)]
  const field = document.querySelector<HTMLElement>(`${visiblePage} [data-field="${name}"]`)
    ?? cells.find(cell => cell.querySelector('.van-cell__title')?.textContent?.trim() === name)
  field?.scrollIntoView({ block: 'center' })
  field?.querySelector<HTMLElement>('input:not([type=radio]), textarea')?.focus()
  return field
}

/** Goes to the field that the page's address names as `field`, and opens its choices if it has some. */
export function useFieldInAddress() {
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
