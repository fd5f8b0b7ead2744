/** Computes a constant value when it is first needed, which keeps the server's start short. */
export function lazy<Value>(make: () => Value) {
  let made: Value | undefined
  return () => made ??= make()
}
