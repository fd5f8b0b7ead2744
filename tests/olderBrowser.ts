/** Simulates a browser of 2020: removes features that came later. Must run before the app starts. */
export function removeNewFeatures() {
  // All typed arrays inherit from one prototype that has no global name of its own, so it is
  // reached through `Uint8Array`. Deleting a method there takes it from `Float64Array` and the
  // others, too.
  const typedArray = Object.getPrototypeOf(Uint8Array.prototype)
  // Two steps up from an array's iterator is the prototype that generators and the iterators of
  // `Map` and `Set` share.
  const iterator = Object.getPrototypeOf(Object.getPrototypeOf([][Symbol.iterator]()))
  const newFeatures: [object, string][] = [
    [Array.prototype, 'at findLast findLastIndex toReversed toSorted toSpliced with'],
    [typedArray, 'at findLast findLastIndex toReversed toSorted with'],
    [String.prototype, 'at isWellFormed toWellFormed'],
    [Object, 'hasOwn groupBy'],
    [Map, 'groupBy'],
    [Array, 'fromAsync'],
    [Promise, 'withResolvers try'],
    [Set.prototype, 'union intersection difference symmetricDifference isSubsetOf isSupersetOf isDisjointFrom'],
    [iterator, 'map filter take drop flatMap reduce toArray forEach some every find'],
    [URL, 'canParse parse'],
    [AbortSignal, 'timeout any abort'],
    [Response, 'json'],
    [Element.prototype, 'checkVisibility setHTMLUnsafe'],
    [HTMLElement.prototype, 'inert popover showPopover hidePopover togglePopover'],
    [HTMLInputElement.prototype, 'showPicker'],
    [Document.prototype, 'startViewTransition'],
    [Crypto.prototype, 'randomUUID'],
    [globalThis, 'structuredClone reportError scheduler navigation CloseWatcher'],
  ]
  // `Reflect.deleteProperty` gives `false` for what can't be deleted, where `delete` would throw
  // in a module. A name that is absent does no harm.
  newFeatures.forEach(([owner, names]) => names.split(' ').forEach(name => Reflect.deleteProperty(owner, name)))
  // iPhones only support lookbehind in regular expressions since 2023.
  const check = (text: string) => {
    // Matches `(?<=` and `(?<!`, but lets named groups such as `(?<year>` pass.
    if (/\(\?<[!=]/.test(text))
      throw new SyntaxError(`invalid group specifier name in ${text}`)
  }
  // Without a `get` trap, `RegExp.prototype` is still the real one, so `/a/ instanceof RegExp`
  // stays true.
  globalThis.RegExp = new Proxy(RegExp, {
    construct(target, args, newTarget) {
      check(args[0])
      // Passing on `newTarget` gives instances of a subclass the prototype of that subclass.
      return Reflect.construct(target, args, newTarget)
    },
    // Minified code calls `RegExp` without `new`.
    apply(target, self, args) {
      check(args[0])
      return Reflect.apply(target, self, args)
    },
  })
}
