import { expect, it, vi } from 'vitest'
import { isFoldable } from './feedbackWords'
import { markFeedbackSeen } from './markFeedbackSeen'
import { readDiagnostics } from './readDiagnostics'

const idsUpTo = (count: number) => Array.from({ length: count }, (_, index) => `f${index}`)

function startRun(ids: readonly string[], seen = new Set<string>()) {
  const send = vi.fn(async (ids: string[]) => ({ unread: 1000 - ids.length }))
  const onAnswer = vi.fn()
  const isWanted = vi.fn(() => true)
  const run = () => markFeedbackSeen({ ids, seen, send, onAnswer, isWanted })
  return { run, seen, send, onAnswer, isWanted, sizes: () => send.mock.calls.map(([ids]) => ids.length) }
}

it('tells the backend in portions what is shown, and each feedback once', async () => {
  const { run, onAnswer, sizes, seen } = startRun(idsUpTo(230))
  await run()
  expect(sizes()).toEqual([100, 100, 30])
  expect(onAnswer).toHaveBeenLastCalledWith(970)
  const next = startRun(idsUpTo(232), seen)
  await next.run()
  expect(next.send.mock.calls).toEqual([[['f230', 'f231']]])
})

it('sends again what was not answered, or answered too late', async () => {
  const { run, send, seen, isWanted, onAnswer, sizes } = startRun(idsUpTo(150))
  send.mockResolvedValueOnce({ unread: 50 }).mockRejectedValueOnce(new Error('offline'))
  await expect(run()).rejects.toThrow('offline')
  expect(seen.size).toBe(100)
  isWanted.mockReturnValueOnce(false)
  await run()
  expect(onAnswer).toHaveBeenCalledTimes(1)
  await run()
  expect(sizes()).toEqual([100, 50, 50, 50])
  expect(seen.size).toBe(150)
})

it.each([
  ['字'.repeat(64), false],
  ['字'.repeat(65), true],
  ['一\n二', true],
])('folds a text only where there is more to see: %j', (text, expected) => {
  expect(isFoldable(text)).toBe(expected)
})

it.each([
  [
    '{"app":{"name":"1.1.23"},"device":{"platform":"ios-app"},"errorCount":0,"logs":[1,2],"createdAt":"soon"}',
    '版本 1.1.23 · iOS 应用 · 错误 0 条 · 日志 2 条 · 生成于 soon',
  ],
  ['{"app":null,"errorCount":"3","logs":{}}', '版本 — · 浏览器'],
  ['null', ''],
  ['{"app":', ''],
])('reads as much of a diagnostics report as there is: %s', (received, facts) => {
  const readable = readDiagnostics(received)
  expect(readable.facts.join(' · ')).toBe(facts)
  expect(readable.text.replace(/\s/g, '')).toBe(received)
})

it('shows brackets that are nested thousands deep as they came: indented they would fill the memory', () => {
  const received = '['.repeat(3000) + ']'.repeat(3000)
  expect(readDiagnostics(received).text).toBe(received)
})
