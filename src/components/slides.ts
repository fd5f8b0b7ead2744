import type { Ref } from 'vue'
import { nextTick, onMounted, watch } from 'vue'

/** Cards side by side in a track that snaps: tells which one is in front, and brings others there. */
export function useSlides(track: Readonly<Ref<HTMLElement | null>>, index: Ref<number>) {
  const slides = () => [...track.value?.children ?? []] as HTMLElement[]

  const slideTo = (place: number, behavior: ScrollBehavior = 'smooth') =>
    track.value?.scrollTo?.({ left: (slides()[place]?.offsetLeft ?? 0) - (slides()[0]?.offsetLeft ?? 0), behavior })
  onMounted(() => nextTick(() => slideTo(index.value, 'instant')))

  function inFront() {
    const [first, second] = slides()
    return second ? Math.round(track.value!.scrollLeft / (second.offsetLeft - first.offsetLeft || 1)) : 0
  }
  watch(index, place => place !== inFront() && slideTo(place))

  return { slideTo, follow: () => index.value = inFront() }
}
