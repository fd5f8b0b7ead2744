import type { Ref } from 'vue'
import { useIntervalFn } from '@vueuse/core'
import { computed, ref } from 'vue'

/** Counts the seconds of a phase down. It stands still while it is `held`. */
export function useClock(held: Ref<boolean>) {
  const countdown = ref(0)
  const formattedTime = computed(() => `0${Math.floor(countdown.value / 60)}:${String(countdown.value % 60).padStart(2, '0')}`)
  let left = 0
  let ticked = 0
  let timeIsUp = () => {}
  function count(seconds: number, then: () => unknown) {
    countdown.value = seconds
    left = seconds * 1000
    ticked = performance.now()
    timeIsUp = then
  }
  /** Shows what was left from now on, or as many seconds as said. */
  function stop(seconds = countdown.value) {
    countdown.value = seconds
    left = 0
  }
  useIntervalFn(() => {
    const passed = performance.now() - ticked
    ticked += passed
    if (!left || held.value)
      return
    // A phone that slept has told nobody.
    left = Math.max(left - Math.min(passed, 1000), 0)
    countdown.value = Math.ceil(left / 1000)
    if (!left)
      timeIsUp()
  }, 250)
  return { countdown, formattedTime, count, stop, runs: () => left > 0 }
}
