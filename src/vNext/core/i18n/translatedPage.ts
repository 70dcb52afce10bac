// Browsers and extensions that translate a page put elements of their own where its texts were. React goes on with
// the texts, which are in the page no more: it would fail on them, or change an amount that nobody sees.

/** What stands in the page in the place of a text, and for which texts. */
const standIns = new WeakMap<Node, ChildNode>()
const textsOf = new WeakMap<Node, readonly Node[]>()
/** Texts that the application itself has taken away. */
const removed = new WeakSet<Node>()

const isStandIn = (node: Node | null | undefined): node is HTMLElement => node?.nodeName === 'FONT'

function replace(text: Node, standIn: HTMLElement): void {
  standIns.set(text, standIn)
  textsOf.set(standIn, [...(textsOf.get(standIn) ?? []), text])
}

/** The translator finds the text in its place, and translates it again. */
function bringBack(text: Node): void {
  const standIn = standIns.get(text)
  const texts = standIn && textsOf.get(standIn)?.filter(({ parentNode }) => !parentNode)
  if (texts) standIn.replaceWith(...texts)
}

/** The child of `parent` that is the node, or has it within. */
function childWith(parent: Node, node: Node): Node | null {
  if (!node.parentNode) bringBack(node)
  let child: Node | null = node
  while (child && child.parentNode !== parent) child = child.parentNode
  return child
}

/** Lets React work on in a page that somebody translates; called once, before it draws. */
export function surviveTranslation(): void {
  const writes = new MutationObserver(records => {
    for (const { target } of records) if (!target.parentNode) bringBack(target)
  })
  const replacements = new MutationObserver(records => {
    for (const { addedNodes, removedNodes, previousSibling, nextSibling } of records) {
      for (const node of addedNodes) if (node.parentNode) bringBack(node)
      const near = [...addedNodes, previousSibling, nextSibling].filter(isStandIn)
      const standIn = near.find(node => !textsOf.has(node)) ?? near[0]
      for (const node of removedNodes) {
        if (!standIn || node.nodeType !== Node.TEXT_NODE || node.parentNode || removed.has(node)) continue
        replace(node, standIn)
        writes.observe(node, { characterData: true })
      }
    }
  })
  replacements.observe(document.documentElement, { childList: true, subtree: true })

  const { insertBefore, removeChild } = Node.prototype
  Node.prototype.insertBefore = function <Added extends Node>(this: Node, node: Added, next: Node | null) {
    insertBefore.call(this, node, next && childWith(this, next))
    return node
  }
  Node.prototype.removeChild = function <Removed extends Node>(this: Node, node: Removed) {
    const child = childWith(this, node)
    if (child) removeChild.call(this, child)
    removed.add(node)
    return node
  }
}
