import type { Ref } from 'vue'
import { useIntervalFn } from '@vueuse/core'
import { computed, ref } from 'vue'

/** A countdown, which stops while it is `paused`. */
export function useCountdown(paused: Ref<boolean>) {
  const countdown = ref(0)
  const formattedTime = computed(() => `0${Math.floor(countdown.value / 60)}:${String(countdown.value % 60).padStart(2, '0')}`)
  let left = 0
  let lastTick = 0
  let timeIsUp = () => {}
  function count(seconds: number, then: () => unknown) {
    countdown.value = seconds
    left = seconds * 1000
    lastTick = performance.now()
    timeIsUp = then
  }
  /** Stops the countdown, and shows the current time or the given one. */
  function stop(seconds = countdown.value) {
    countdown.value = seconds
    left = 0
  }
  useIntervalFn(() => {
    const elapsed = performance.now() - lastTick
    lastTick += elapsed
    if (!left || paused.value)
      return
    // A longer interval means that the phone was asleep, which doesn't count.
    left = Math.max(left - Math.min(elapsed, 1000), 0)
    countdown.value = Math.ceil(left / 1000)
    if (!left)
      timeIsUp()
  }, 250)
  return { countdown, formattedTime, count, stop, isRunning: () => left > 0 }
}
