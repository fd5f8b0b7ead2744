let last = Promise.resolve()

/** Everyone who waits gets a frame of their own, one after the other. */
export function ownFrame() {
  last = last.then(() => new Promise<void>(next => requestAnimationFrame(() => next())))
  return last
}
