/** What takes a while to make and never changes: made when it is first asked for, so that a start needn't wait. */
export function lazy<Value>(make: () => Value) {
  let made: Value | undefined
  return () => made ??= make()
}
