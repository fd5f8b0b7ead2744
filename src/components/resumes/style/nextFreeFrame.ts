let last = Promise.resolve()

/** Waits for an animation frame that no other caller uses. */
export function nextFreeFrame() {
  last = last.then(() => new Promise<void>(next => requestAnimationFrame(() => next())))
  return last
}
