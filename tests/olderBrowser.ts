/** Makes a browser one of 2020, before the app begins: what has come since then is taken from it. */
export function forgetNewer() {
  const typedArray = Object.getPrototypeOf(Uint8Array.prototype)
  const iterator = Object.getPrototypeOf(Object.getPrototypeOf([][Symbol.iterator]()))
  const since: [object, string][] = [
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
  since.forEach(([owner, names]) => names.split(' ').forEach(name => Reflect.deleteProperty(owner, name)))
  // iPhones look behind only since 2023: a page whose patterns do doesn't open there.
  const check = (text: string) => {
    if (/\(\?<[!=]/.test(text))
      throw new SyntaxError(`invalid group specifier name in ${text}`)
  }
  globalThis.RegExp = new Proxy(RegExp, {
    construct(pattern, given, made) {
      check(given[0])
      return Reflect.construct(pattern, given, made)
    },
    // The built app leaves out `new`.
    apply(pattern, self, given) {
      check(given[0])
      return Reflect.apply(pattern, self, given)
    },
  })
}
