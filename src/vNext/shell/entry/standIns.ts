/** Adds what the application uses and browsers lack that are still about: Chrome before 120, Safari before 17. */
export function installStandIns(): void {
  add(URL, 'canParse', (address: string, base?: string) => {
    try {
      return Boolean(new URL(address, base))
    } catch {
      return false
    }
  })
  add(Array.prototype, 'toReversed', function (this: unknown[]) {
    return [...this].reverse()
  })
  add(Array.prototype, 'toSorted', function (this: unknown[], order?: (a: unknown, b: unknown) => number) {
    return [...this].sort(order)
  })
  add(Array.prototype, 'toSpliced', function (this: unknown[], ...change: [number, number, ...unknown[]]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  })
}

function add(target: object, name: string, value: (...args: never[]) => unknown) {
  // Hidden from loops over the names, as the browser's own functions are.
  if (!(name in target)) Object.defineProperty(target, name, { value, writable: true, configurable: true })
}
