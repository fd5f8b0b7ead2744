/**
 * Keeps the page up to date while the browser translates it. The browser replaces text nodes by <font> elements, and
 * Vue then updates nodes that aren't visible. This puts an updated text node back, where the browser translates it
 * again.
 */
export function supportBrowserTranslation() {
  const translations = new WeakMap<Node, ChildNode>()
  const observer = new MutationObserver(records => records.forEach((record) => {
    const { type, target } = record
    if (type === 'characterData')
      return target.isConnected || translations.get(target)?.replaceWith(target)
    const translation = record.addedNodes[0] ?? record.previousSibling
    if (translation?.nodeName !== 'FONT')
      return
    record.removedNodes.forEach((text) => {
      translations.set(text, translation as ChildNode)
      observer.observe(text, { characterData: true })
    })
  }))
  observer.observe(document.body, { childList: true, subtree: true })
}
