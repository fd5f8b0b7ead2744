/**
 * The minimum duration of several runs, in milliseconds, which depends least on the load of the machine. Use it to
 * detect quadratic time: four times the input then takes 16 times as long, and not 4 times.
 */
export const minimumDuration = (work: () => unknown) => Math.min(...Array.from({ length: 4 }, () => {
  const start = performance.now()
  work()
  return performance.now() - start
}))
