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

  const copied = range.cloneContents()
  const formulas = copied.querySelectorAll('.katex')
  if (formulas.length === 0) return
  for (const formula of formulas) {
    const marks = formula.closest('.katex-display') ? '$$' : '$'
    formula.replaceWith(marks + (formula.querySelector('annotation')?.textContent ?? '') + marks)
  }
  for (const part of copied.querySelectorAll('button, .qc-code-head')) part.remove()
  const holder = document.createElement('div')
  holder.append(copied)
  event.clipboardData.setData('text/html', holder.innerHTML)

  document.body.append(holder)
  // biome-ignore lint/performance/useDomNodeTextContent: lines and columns are a matter of layout
  event.clipboardData.setData('text/plain', holder.innerText.trim())
  holder.remove()
  event.preventDefault()
}
