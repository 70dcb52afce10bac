import { afterEach, expect, it } from 'vitest'
import { installStandIns } from './standIns'

const LACKING = [
  [URL, 'canParse'],
  [Array.prototype, 'toReversed'],
  [Array.prototype, 'toSorted'],
  [Array.prototype, 'toSpliced'],
] as const
const own = LACKING.map(([target, name]) => Object.getOwnPropertyDescriptor(target, name))

afterEach(() => {
  LACKING.forEach(([target, name], index) => {
    Object.defineProperty(target, name, own[index] ?? {})
  })
})

it('gives older browsers what they lack, out of the sight of loops', () => {
  for (const [target, name] of LACKING) Reflect.deleteProperty(target, name)
  installStandIns()
  const list = [10, 9, 1]
  expect([URL.canParse('https://qc.example'), URL.canParse('/keys')]).toEqual([true, false])
  expect([list.toReversed(), list.toSorted(), list.toSorted((a, b) => a - b)]).toEqual([
    [1, 9, 10],
    [1, 10, 9],
    [1, 9, 10],
  ])
  expect([list.toSpliced(1, 1, 7, 8), list]).toEqual([
    [10, 7, 8, 1],
    [10, 9, 1],
  ])
  const names: string[] = []
  for (const name in list) names.push(name)
  expect(names).toEqual(['0', '1', '2'])
})
