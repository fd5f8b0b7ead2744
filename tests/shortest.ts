/**
 * How long some work takes at least, in milliseconds: what else the machine does only makes it longer. A whole takes
 * about 4 times as long as its quarter where each part is read once, and 16 times where it is once for each other one.
 */
export const shortest = (work: () => unknown) => Math.min(...Array.from({ length: 4 }, () => {
  const began = performance.now()
  work()
  return performance.now() - began
}))
