/*
 * Checks document jobs, dictation and page reading on the domain itself, without the full API
 * around it. Since a job moves on only when it is polled, the tests step through it by calling
 * `docs.job` and watch status, charge and result at each step. The scenario passed to `setUp`
 * stays fixed for that world and brings about the failures.
 */
import { expect, test } from 'vitest'
import type { DocsApi, SpeechApi, ToolsApi } from '../../core/api/QichuanApi'
import type { DocJobInput } from '../../core/api/types'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { createStillClock } from '../engine/clock'
import { createDemoContext } from '../engine/context'
import { createDemoState } from '../state/create'
import { createDocumentsDomain } from './documents'

/**
 * Each call builds a new state and a new domain, so files and jobs from one never show up in
 * another.
 */
function setUp(scenario: MockScenarioId = 'normal') {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const context = createDemoContext({ clock, state, scenario: () => scenario, session: undefined })
  const domain: { docs: DocsApi; speech: SpeechApi; tools: ToolsApi } = createDocumentsDomain(context)
  return { state, ...domain }
}

/**
 * Matches on the code alone and leaves the wording of the message free.
 */
const code = (value: string) => expect.objectContaining({ code: value })
/**
 * The name has two dots, to show that only the last one starts the extension, and the blank `mime`
 * makes the upload choose a type.
 */
const upload = { name: '合同.v2.docx', mime: '', dataBase64: btoa('bytes'), extractedText: '甲方' }
const job = (fileId: string, mode: DocJobInput['mode']): DocJobInput => ({
  fileId,
  mode,
  instruction: '改通顺',
  model: 'm',
})

test('a job ends and is charged at its second poll, one at a time', async () => {
  const { docs, state } = setUp()
  const before = state.wallet.availableMicrounits
  const file = await docs.upload(upload, 'file')
  const started = await docs.createJob(job(file.id, 'rewrite'), 'one')
  expect(started).toMatchObject({ job: { status: 'processing', progress: { done: 0, total: 1 } } })
  // The same key and input succeed further down, once the first job has ended, so a refusal
  // mustn't be remembered under its key.
  await expect(docs.createJob(job(file.id, 'inplace'), 'two')).rejects.toEqual(code('DOC_JOB_BUSY'))

  const { id } = started.job
  // The first poll changes nothing visible and carries no wallet.
  expect(await docs.job(id)).toEqual({ job: started.job })
  const finished = await docs.job(id)
  expect(finished).toMatchObject({
    job: {
      status: 'succeeded',
      progress: { done: 1 },
      costMicrounits: 20_000,
      resultName: '合同.v2-修改版.md',
    },
    wallet: { availableMicrounits: before - 20_000 },
  })
  // Polling a finished job again must neither charge a second time nor change the answer.
  expect(await docs.job(id)).toEqual(finished)
  const content = await docs.content(finished.job.resultFileId ?? '')
  expect(content.type).toBe('text/markdown; charset=utf-8')
  expect(await content.text()).toBe('【已按要求修改】\n\n甲方')

  const second = await docs.createJob(job(file.id, 'inplace'), 'two')
  await docs.job(second.job.id)
  const inPlace = (await docs.job(second.job.id)).job
  expect(inPlace).toMatchObject({ resultName: '合同.v2-原样式修改版.docx', changedNodes: 1 })
  // An in-place result holds the bytes that were uploaded.
  expect(await (await docs.content(inPlace.resultFileId ?? '')).text()).toBe('bytes')
})

test('a job that fails costs nothing and makes room for the next', async () => {
  const { docs, state } = setUp('streamfail')
  const { wallet } = state
  const file = await docs.upload(upload, 'file')
  const started = await docs.createJob(job(file.id, 'rewrite'), 'one')
  await docs.job(started.job.id)
  const failed = await docs.job(started.job.id)
  expect(failed).toMatchObject({ job: { status: 'failed', resultFileId: null } })
  expect(failed).not.toHaveProperty('wallet')
  // Identity shows that the wallet wasn't even replaced, let alone charged.
  expect(state.wallet).toBe(wallet)
  await docs.createJob(job(file.id, 'rewrite'), 'two')
})

test('dictation takes audio alone', async () => {
  const { speech } = setUp()
  // 39 characters long; the padding below makes it 40. The length selects the transcript, so the
  // expected sentence depends on it.
  const audio = 'data:audio/webm;codecs=opus;base64,AAAA'
  expect(await speech.transcribe({ audio: audio.padEnd(40, 'A') })).toMatchObject({
    text: '帮我把明天下午的会议改到周五上午十点',
  })
  // One has no data, one is video, and one lacks the base64 mark.
  for (const wrong of ['data:audio/webm;base64,', 'data:video/webm;base64,AA', 'data:audio/webm,AA']) {
    await expect(speech.transcribe({ audio: wrong })).rejects.toEqual(code('INVALID_AUDIO'))
  }
  await expect(setUp('empty').speech.transcribe({ audio })).rejects.toMatchObject({ retryable: true })
})

test('a page is named after its host', async () => {
  const { tools } = setUp()
  expect(await tools.fetchUrl('https://example.com/a')).toMatchObject({ title: 'example.com 的页面' })
  await expect(tools.fetchUrl('example.com')).rejects.toEqual(code('INVALID_URL'))
  // The address is invalid here as well, but the scenario's failure comes first.
  await expect(setUp('error').tools.fetchUrl('example.com')).rejects.toEqual(code('FETCH_FAILED'))
})
