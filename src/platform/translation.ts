/**
 * A browser that translates a page takes its texts out, and puts others in <font> where they stood. What the app says
 * later would stay unseen: a text that changes takes its place again, and is translated anew.
 */
export function followTranslation() {
  const places = new WeakMap<Node, ChildNode>()
  const observer = new MutationObserver(records => records.forEach((record) => {
    const { type, target } = record
    if (type === 'characterData')
      return target.isConnected || places.get(target)?.replaceWith(target)
    const place = record.addedNodes[0] ?? record.previousSibling
    if (place?.nodeName !== 'FONT')
      return
    record.removedNodes.forEach((text) => {
      places.set(text, place as ChildNode)
      observer.observe(text, { characterData: true })
    })
  }))
  observer.observe(document.body, { childList: true, subtree: true })
}
