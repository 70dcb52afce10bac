// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { ChatItem, DocJob, TaskStatus } from '../../../core/api/types'
import { createApiError } from '../../../core/errors'
import { docJobKey } from '../../../core/storage/keys'
import { type SaveOutcome, saveOutcome } from '../../../shell/kit/device/saveOutcome'
import { createDocDesk, type DocOrder } from './docDesk'
import { docSourceOf } from './docSource'

const saveOrShareFile = vi.hoisted(() => vi.fn<(blob: Blob, name: string) => Promise<SaveOutcome>>())
vi.mock('../../../shell/kit/device/saveOrShareFile', async original => ({
  ...(await original<typeof import('../../../shell/kit/device/saveOrShareFile')>()),
  saveOrShareFile,
}))

const network = createApiError({ code: 'NETWORK_ERROR', message: 'offline', retryable: true })
const missing = createApiError({ code: 'NOT_FOUND', message: 'gone', status: 404 })
const tooMany = createApiError({ code: 'RATE_LIMITED', message: 'slowly', status: 429 })

const job = (more: Partial<DocJob>) =>
  ({ id: 'j1', status: 'processing', progress: { done: 0, total: 4 }, resultFileId: null, ...more }) as DocJob
const finished = job({ status: 'succeeded', resultFileId: 'r1', resultName: null })

const order: DocOrder = {
  msgId: 's1',
  source: {
    name: 'plan.v2.docx',
    otherFiles: 0,
    chars: 10,
    docFileId: 'f1',
    exportKind: 'docx',
    canInplace: true,
    instruction: '',
  },
  mode: 'inplace',
  instruction: ' 改正错字 ',
  model: 'm',
  group: null,
}

const settle = async () => {
  for (let turn = 0; turn < 20; turn += 1) await Promise.resolve()
}

function makeDesk(answers: { job?: () => Promise<{ job: DocJob }> } = {}) {
  const docs = {
    createJob: vi.fn(async () => ({ job: job({}) })),
    job: vi.fn(answers.job ?? (async () => ({ job: finished }))),
    content: vi.fn(async () => new Blob(['x'])),
  }
  const toasts: string[] = []
  const desk = createDocDesk({
    api: { docs } as unknown as QichuanApi,
    userId: 'u1',
    toast: text => void toasts.push(text),
    wait: async () => {},
    isHidden: () => false,
  })
  return { desk, docs, toasts }
}

function openDesk(...answers: Parameters<typeof makeDesk>) {
  const made = makeDesk(...answers)
  return { ...made, close: made.desk.open() }
}

const marker = () => localStorage.getItem(docJobKey('u1'))

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  saveOrShareFile.mockResolvedValue(saveOutcome('downloaded', '已下载'))
})
afterEach(() => vi.resetAllMocks())

it('brings a changed document home and forgets the job', async () => {
  const { desk, docs, toasts } = openDesk()
  docs.job
    .mockResolvedValueOnce({ job: job({ status: 'a step of a newer backend' as TaskStatus }) })
    .mockResolvedValueOnce({ job: job({ progress: { done: 1, total: 4 } }) })
    .mockRejectedValueOnce(network)
  expect(desk.start(order)).toBe(true)
  await settle()
  expect(docs.createJob).toHaveBeenCalledWith(
    { fileId: 'f1', mode: 'inplace', instruction: '改正错字', model: 'm' },
    expect.stringMatching(/^qc-doc-job-/),
  )
  expect(saveOrShareFile).toHaveBeenCalledWith(expect.any(Blob), 'plan.v2-原样式修改版.docx')
  expect(toasts).toEqual(['任务已受理，正在处理', '已下载'])
  expect(desk.store.getState().job).toBeNull()
  expect(marker()).toBeNull()
})

it('sends the same key again after a lost answer, also from the next page, and another after a refusal', async () => {
  const keys: unknown[] = []
  for (const failure of [network, tooMany, missing, null]) {
    const { desk, docs, close } = openDesk()
    if (failure) docs.createJob.mockRejectedValueOnce(failure)
    desk.start(order)
    await settle()
    keys.push((docs.createJob.mock.lastCall as unknown[] | undefined)?.[1])
    close()
    // What was typed waits in the dialog until a job was accepted.
    expect(openDesk().desk.wishFor(order)).toBe(failure ? order.instruction : order.source.instruction)
  }
  const [first, second, third, fourth] = keys
  // Whoever was turned away at the door has not heard what became of the first attempt.
  expect([second, third]).toEqual([first, first])
  expect(fourth).not.toBe(third)
})

it('orders nothing twice where the device has no room for the key', async () => {
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  const { desk, docs } = openDesk()
  docs.createJob.mockRejectedValueOnce(network)
  desk.start(order)
  await settle()
  desk.start(order)
  await settle()
  full.mockRestore()
  const [first, second] = docs.createJob.mock.calls
  expect(second).toEqual(first)
})

it('knows from the first moment what the page before has left behind', async () => {
  const before = openDesk({ job: async () => ({ job: job({}) }) })
  before.docs.createJob.mockRejectedValueOnce(network)
  before.desk.start(order)
  await settle()
  expect(makeDesk().desk.wishFor(order)).toBe(order.instruction)

  before.desk.start(order)
  before.close()
  await settle()
  expect(makeDesk().desk.store.getState().job).toMatchObject({ msgId: 's1', phase: 'running' })
})

it.each([
  ['could not be saved', () => Promise.reject(new Error('no room'))],
  ['the user did not want to save now', async () => saveOutcome('cancelled', 'Cancelled')],
])('keeps a result that %s, over a reload too, without paying again', async (_, save) => {
  const before = openDesk()
  saveOrShareFile.mockImplementationOnce(save)
  before.desk.start(order)
  await settle()
  expect(before.desk.store.getState().pendingResults).toMatchObject({ s1: { resultFileId: 'r1' } })
  before.close()

  const after = openDesk()
  await settle()
  expect(after.toasts).toEqual(['已下载'])
  expect(after.docs.createJob).not.toHaveBeenCalled()
  expect(marker()).toBeNull()
})

it('keeps a result that was not saved while the next job comes home', async () => {
  const { desk, docs } = openDesk()
  saveOrShareFile.mockResolvedValueOnce(saveOutcome('cancelled', 'Cancelled'))
  desk.start(order)
  await settle()
  docs.job.mockResolvedValueOnce({ job: { ...finished, resultFileId: 'r2' } })
  desk.start({ ...order, msgId: 's2' })
  await settle()
  await desk.saveAgain('s1')
  expect(docs.content.mock.calls).toEqual([['r1'], ['r2'], ['r1']])
})

it.each([
  ['| a |', '已下载 计划.xlsx'],
  ['没有表格', '这条回答里没有表格内容，无法导出 Excel'],
])('exports the tables of %j: %s', async (markdown, text) => {
  Object.assign(URL, { createObjectURL: () => 'blob:x', revokeObjectURL: () => {} })
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  const { desk, toasts } = openDesk()
  expect(await desk.exportAnswer('xlsx', '计划', markdown)).toBe(text.startsWith('已下载'))
  expect(toasts).toEqual([text])
})

it('says that the phone is full instead of "later"', async () => {
  const refuse = () => {
    throw new Error('write failed: ENOSPC (No space left on device)')
  }
  Object.assign(URL, { createObjectURL: refuse })
  const { desk, toasts } = openDesk()
  await desk.exportAnswer('docx', '计划', '一句')
  await desk.saveLikeSource(order.source, '一句')
  expect(toasts).toEqual(Array(2).fill('手机存储空间不足，清出一些空间后再试'))
})

it('tells of a job that the server has forgotten', async () => {
  localStorage.setItem(
    docJobKey('u1'),
    JSON.stringify({ userId: 'u1', msgId: 's1', jobId: 'j1', mode: 'rewrite', source: { name: 'a.csv' } }),
  )
  const { desk, toasts } = openDesk({ job: () => Promise.reject(missing) })
  expect(desk.store.getState().job).toMatchObject({ msgId: 's1', phase: 'running' })
  await settle()
  expect(toasts).toEqual(['文档任务已失效，请重新发起'])
  expect(marker()).toBeNull()
})

it.each([
  ['报告.DOCX', 'f1', 'docx', true],
  ['data.csv', 'f1', 'xlsx', false],
  ['deck.pptx', undefined, 'pptx', false],
  ['notes', 'f1', 'docx', false],
])('%s is saved back as its own kind', (name, docFileId, exportKind, canInplace) => {
  const base = { status: 'completed', createdAt: '' } as const
  const link = { name: 'a page', type: 'link', chars: 9 }
  const file = { name, type: '', chars: 3, ...(docFileId && { docFileId }) }
  const question: ChatItem = { ...base, id: 'q', role: 'user', content: ' 改 ', files: [link, file] }
  const answer: ChatItem = { ...base, id: 'a', role: 'assistant', content: '' }
  expect(docSourceOf(answer, question)).toMatchObject({
    exportKind,
    canInplace,
    otherFiles: 0,
    instruction: '改',
  })
  expect(docSourceOf(answer, { ...question, files: [link] })).toBeNull()
})
