import type { Ref } from 'vue'
import { useDebounceFn } from '@vueuse/core'
import { nextTick, onMounted, watch } from 'vue'

/**
 * A row of slides with scroll snapping, whose `index` is the visible one. For an endless carousel the row needs
 * `copies` of the last slides before the first one, and of the first slides after the last one.
 */
export function useSlides(track: Readonly<Ref<HTMLElement | null>>, index: Ref<number>, copies = 0) {
  const slides = () => [...track.value?.children ?? []] as HTMLElement[]
  const slideWidth = () => (slides()[1]?.offsetLeft ?? 0) - (slides()[0]?.offsetLeft ?? 0)

  const slideTo = (position: number, behavior: ScrollBehavior = 'smooth') =>
    track.value?.scrollTo?.({ left: (position + copies) * slideWidth(), behavior })
  onMounted(() => nextTick(() => slideTo(index.value, 'instant')))

  /** The visible slide. Copies before the first slide have negative positions. */
  const position = () => Math.round((track.value?.scrollLeft ?? 0) / (slideWidth() || 1)) - copies
  /** The distance from the visible slide to the slide that it is a copy of, or 0 if it is no copy. */
  function offsetToOriginal() {
    const count = slides().length - 2 * copies
    return !copies ? 0 : position() < 0 ? count : position() >= count ? -count : 0
  }
  const visibleIndex = () => position() + offsetToOriginal()
  watch(index, value => value !== visibleIndex() && slideTo(value))

  /** If the visible slide is a copy of another slide, scrolls to the original. Both look the same to the user. */
  const leaveCopy = useDebounceFn(() =>
    track.value?.scrollTo?.({ left: track.value.scrollLeft + offsetToOriginal() * slideWidth(), behavior: 'instant' }), 150)
  /** Call this when the row is scrolled. */
  function follow() {
    index.value = visibleIndex()
    if (offsetToOriginal())
      void leaveCopy()
  }
  return { slideTo, follow }
}
