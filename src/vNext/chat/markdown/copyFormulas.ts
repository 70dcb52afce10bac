import type { ClipboardEvent } from 'react'

/**
 * Copies a selected part of an answer with the source of its formulas. A browser gives their letters twice, one
 * below the other.
 */
export function copyFormulas(event: ClipboardEvent): void {
  const selection = getSelection()
  if (!selection?.rangeCount) return
  const range = selection.getRangeAt(0).cloneRange()
  const formulaAt = (node: Node) => (node instanceof Element ? node : node.parentElement)?.closest('.katex')
  const [first, last] = [formulaAt(range.startContainer), formulaAt(range.endContainer)]
  if (first) range.setStartBefore(first)
  if (last) range.setEndAfter(last)

  const holder = document.createElement('div')
  holder.append(range.cloneContents())
  const formulas = holder.querySelectorAll('.katex')
  if (formulas.length === 0) return
  for (const formula of formulas) {
    const marks = formula.querySelector('[display=block]') ? '$$' : '$'
    formula.replaceWith(marks + (formula.querySelector('annotation')?.textContent ?? '') + marks)
  }
  // A frame would load its page anew.
  for (const part of holder.querySelectorAll('button, iframe, .qc-code-head')) part.remove()
  // Items and cells are nothing without the list or the table that they were selected in.
  let around: Node | null = range.commonAncestorContainer
  while (around instanceof Element && around.matches('ol, ul, table, thead, tbody, tr')) {
    const part = document.createElement(around.tagName)
    part.append(...holder.childNodes)
    holder.append(part)
    around = around.parentNode
  }
  event.clipboardData.setData('text/html', holder.innerHTML)

  holder.className = 'qc-md'
  document.body.append(holder)
  // biome-ignore lint/performance/useDomNodeTextContent: lines and columns are a matter of layout
  event.clipboardData.setData('text/plain', holder.innerText.trim())
  holder.remove()
  event.preventDefault()
}
