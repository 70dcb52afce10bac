import { isValidElement, type ReactNode } from 'react'

interface ElementProps {
  readonly className?: string
  readonly children?: ReactNode
}

/** The words of rendered children. */
export function nodeText(node: ReactNode): string {
  if (typeof node === 'string') return node
  if (Array.isArray(node)) return node.map(nodeText).join('')
  return isValidElement<ElementProps>(node) ? nodeText(node.props.children) : ''
}

/** The class names of the first child. */
export function classNamesOf(children: ReactNode): string {
  const first = Array.isArray(children) ? children[0] : children
  return (isValidElement<ElementProps>(first) && first.props.className) || ''
}
