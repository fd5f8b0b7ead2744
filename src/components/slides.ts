import type { Ref } from 'vue'
import { useDebounceFn } from '@vueuse/core'
import { nextTick, onMounted, watch } from 'vue'

/**
 * Cards side by side in a track that snaps: tells which one is in front, and brings others there. Where they go round,
 * so many `copies` of those at the other end stand at each end.
 */
export function useSlides(track: Readonly<Ref<HTMLElement | null>>, index: Ref<number>, copies = 0) {
  const slides = () => [...track.value?.children ?? []] as HTMLElement[]
  const step = () => (slides()[1]?.offsetLeft ?? 0) - (slides()[0]?.offsetLeft ?? 0)

  const slideTo = (place: number, behavior: ScrollBehavior = 'smooth') =>
    track.value?.scrollTo?.({ left: (place + copies) * step(), behavior })
  onMounted(() => nextTick(() => slideTo(index.value, 'instant')))

  /** The place in front; those of copies lie before the first and behind the last. */
  const reached = () => Math.round((track.value?.scrollLeft ?? 0) / (step() || 1)) - copies
  /** How many places it is from a copy to what it shows. */
  function away() {
    const count = slides().length - 2 * copies
    return !copies ? 0 : reached() < 0 ? count : reached() >= count ? -count : 0
  }
  const inFront = () => reached() + away()
  watch(index, place => place !== inFront() && slideTo(place))

  /** Nobody sees it: both look the same, and so do their neighbours. */
  const leaveCopy = useDebounceFn(() =>
    track.value?.scrollTo?.({ left: track.value.scrollLeft + away() * step(), behavior: 'instant' }), 150)
  function follow() {
    index.value = inFront()
    if (away())
      void leaveCopy()
  }
  return { slideTo, follow }
}
