// Runs before the app, and is written for browsers that can't read it.
(function () {
  // Without `:is()`, which came in 2020, the app has no layout.
  if (!window.CSS || !CSS.supports || !CSS.supports('selector(:is(a))')) {
    document.getElementById('app').innerHTML = '<p style="margin: auto; padding: 24px; text-align: center">浏览器版本过旧，请更新</p>'
    return
  }

  function teach(kind, methods) {
    Object.keys(methods).forEach(function (name) {
      // Keeps a method that the browser already has. Defined this way, a new one isn't enumerable,
      // so `for...in` over an array doesn't list it.
      if (!kind[name])
        Object.defineProperty(kind, name, { value: methods[name], configurable: true, writable: true })
    })
  }

  function at(place) {
    // A missing or non-numeric place counts as 0. On three items, -1 becomes 3 - 1 = 2, the last
    // one.
    place = Math.trunc(place) || 0
    return this[place < 0 ? this.length + place : place]
  }
  function findLastIndex(isWanted, self) {
    for (var place = this.length - 1; place >= 0; place--) {
      if (isWanted.call(self, this[place], place, this))
        return place
    }
    return -1
  }
  function findLast(isWanted, self) {
    // Without a match the index is -1, and reading that property gives undefined.
    return this[findLastIndex.call(this, isWanted, self)]
  }

  teach(Object, { hasOwn: function (thing, name) { return Object.prototype.hasOwnProperty.call(thing, name) } })
  teach(String.prototype, { at: at })
  // This prototype is shared by all kinds of typed arrays.
  teach(Object.getPrototypeOf(Uint8Array.prototype), { at: at, findLast: findLast, findLastIndex: findLastIndex })
  teach(Array.prototype, {
    at: at,
    findLast: findLast,
    findLastIndex: findLastIndex,
    // Reverses a copy, as `reverse` alone would change the caller's array.
    toReversed: function () { return this.slice().reverse() },
    toSorted: function (compare) { return this.slice().sort(compare) },
  })
})()
