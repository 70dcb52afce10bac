import { type DependencyList, useState } from 'react'

/** The given list, the same one until an entry changes: a single dependency that stands for all of them. */
export function useDependencies(dependencies: DependencyList): DependencyList {
  const [held, setHeld] = useState(dependencies)
  if (isSame(held, dependencies)) return held
  setHeld(dependencies)
  return dependencies
}

function isSame(a: DependencyList, b: DependencyList): boolean {
  return a.length === b.length && a.every((entry, index) => Object.is(entry, b[index]))
}
