import { createStore, type StoreApi } from 'zustand/vanilla'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { ChatItem, DocJobInput, DocJobMode } from '../../../core/api/types'
import { MissingToolError } from '../../../core/diagnostics/missingTool'
import { endsAttempts, toApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { isTaskRunning } from '../../../core/taskStatus'
import { answerOf } from '../../../shell/kit/data/lostAnswer'
import { createSubmissionKey } from '../../../shell/kit/data/submissionKey'
import { reportSave, saveErrorToast } from '../../../shell/kit/device/saveOutcome'
import type { ShowToast } from '../../../shell/kit/ui'
import { isNoTableError } from '../../export/exportTables'
import type { DocSource, JobDraft } from '../../state/docDraft'
import { changedName, type DocResult, EXPORTERS, type ExportKind, saveDocResult } from './docFiles'
import { type DocJobMarker, readDocJobMarker, removeDocJobMarker, writeDocJobMarker } from './docJobMarker'
import { readDocWish, writeDocWish } from './docWishes'

const POLL_MS = 1500
const RETRY_MS = 2500
const HIDDEN_MS = 4000

const EXPORT_FAILED_TEXT = '导出失败，请稍后再试'

/** The one document job that the page follows. */
export interface DocJobState {
  /** The answer that it belongs to. */
  readonly msgId: string
  readonly mode: DocJobMode
  readonly phase: 'starting' | 'running' | 'saving'
  readonly done: number
  readonly total: number
}

/** A finished document that could not be saved yet. */
interface PendingDocResult extends DocResult {
  /** The answer that it belongs to. */
  readonly msgId: string
}

export interface DocDeskState {
  readonly job: DocJobState | null
  /** By answer: the next job must not take away what the last one has made. */
  readonly pendingResults: Readonly<Record<string, PendingDocResult | undefined>>
  /** "doc" is a save from the buttons below an answer. */
  readonly exportBusy: ExportKind | 'doc' | null
  readonly balanceText: string | null
}

export interface DocOrder extends JobDraft {
  readonly instruction: string
  readonly model: string
  readonly group: string | null
}

export interface DocDesk {
  readonly store: StoreApi<DocDeskState>
  /** Goes on with the job that its user left behind; answers the way to stop. */
  open(): () => void
  /** Answers whether a file came of it. */
  exportAnswer(kind: ExportKind, title: string, markdown: string): Promise<boolean>
  /** Saves an answer as a file of the kind that its question came with. */
  saveLikeSource(source: DocSource, markdown: string): Promise<void>
  /** What was asked for and not accepted, else the question that came with the document. */
  wishFor(draft: JobDraft): string
  /** False where the dialog has to stay open. */
  start(order: DocOrder): boolean
  /** Saves what was made for this answer. */
  saveAgain(msgId: string): Promise<void>
  dismissBalance(): void
}

export interface DocDeskTools {
  readonly api: QichuanApi
  readonly userId: string | null
  readonly toast: ShowToast
  readonly wait: (ms: number) => Promise<void>
  readonly isHidden: () => boolean
}

/** A stored message keeps its server id over reloads; its local one is gone with the page. */
export const answerKey = ({ serverId, id }: ChatItem): string => serverId ?? id

/** One tab after the other, where the browser lets them wait for each other. */
const inTurn = (name: string, work: () => Promise<void>): Promise<void> =>
  globalThis.navigator?.locks?.request(name, work) ?? work()

export function createDocDesk({ api, userId, toast, wait, isHidden }: DocDeskTools): DocDesk {
  const leftBehind = () => (userId ? readDocJobMarker(userId) : null)
  const asRunning = ({ msgId, mode }: DocJobMarker): DocJobState => ({
    msgId,
    mode,
    phase: 'running',
    done: 0,
    total: 0,
  })
  const submission = createSubmissionKey(`qc.vnext.chat.docjob.${userId}`, 'doc-job')
  const left = leftBehind()
  const store = createStore<DocDeskState>(() => ({
    // Known before it is followed: nobody shall order another one meanwhile.
    job: left && asRunning(left),
    pendingResults: {},
    exportBusy: null,
    balanceText: null,
  }))
  const { getState: held, setState: set } = store
  /** Null once the page has gone on: what began before ends without a word. */
  let visit: object | null = null

  const removeMarker = () => {
    if (userId) removeDocJobMarker(userId)
  }

  async function whileExporting(busy: ExportKind | 'doc', work: () => Promise<void>): Promise<void> {
    if (held().exportBusy) return
    set({ exportBusy: busy })
    try {
      await work()
    } finally {
      set({ exportBusy: null })
    }
  }

  const exportAnswer: DocDesk['exportAnswer'] = async (kind, title, markdown) => {
    let isExported = false
    await whileExporting(kind, async () => {
      try {
        const { text } = await EXPORTERS[kind](title.trim() || translate('栖川回答'), markdown)
        toast(text)
        isExported = true
      } catch (error) {
        const isExplained = isNoTableError(error) || error instanceof MissingToolError
        toast(...saveErrorToast(error, isExplained ? error.message : translate(EXPORT_FAILED_TEXT)))
      }
    })
    return isExported
  }

  const saveLikeSource: DocDesk['saveLikeSource'] = (source, markdown) =>
    whileExporting('doc', async () => {
      await reportSave(toast, EXPORTERS[source.exportKind](changedName(source), markdown))
    })

  /** Saves a finished document, or keeps it for another try. */
  async function deliver(result: PendingDocResult, failureText: string): Promise<void> {
    const started = visit
    const { msgId } = result
    const keep = (pending?: PendingDocResult) =>
      set(({ pendingResults }) => ({ pendingResults: { ...pendingResults, [msgId]: pending } }))
    try {
      const { kind, text } = await saveDocResult(api, result)
      toast(text)
      const isSaved = kind !== 'cancelled'
      // Also when the page has gone on: the next visit must not save it once more.
      if (isSaved && leftBehind()?.msgId === msgId) removeMarker()
      if (started === visit) keep(isSaved ? undefined : result)
    } catch (error) {
      if (started !== visit) return
      keep(result)
      toast(...saveErrorToast(error, translate(failureText)))
    }
  }

  async function followJob({ msgId, jobId, mode, source }: Omit<DocJobMarker, 'userId'>): Promise<void> {
    const started = visit
    const isMarked = () => leftBehind()?.jobId === jobId
    const wasMarked = isMarked()
    const end = (text?: string) => {
      if (text !== undefined) removeMarker()
      set({ job: null })
      if (text) toast(text)
    }
    while (started === visit) {
      if (isHidden()) {
        await wait(HIDDEN_MS)
        continue
      }
      try {
        const { job } = await api.docs.job(jobId)
        if (started !== visit) return
        const { status, progress, resultFileId, resultName, errorMessage } = job
        if (isTaskRunning(job)) {
          set({ job: { msgId, mode, phase: 'running', ...progress } })
          await wait(POLL_MS)
          continue
        }
        if (status === 'failed' || !resultFileId) {
          return end(translate(errorMessage || '文档任务失败，请稍后重试'))
        }
        set({ job: { msgId, mode, phase: 'saving', ...progress } })
        await inTurn(`qc.doc.${jobId}`, async () => {
          // Another tab that followed the same job has saved it.
          if (wasMarked && !isMarked()) return
          await deliver(
            { msgId, resultFileId, resultName, mode, source },
            '修改已完成，但文件保存失败；点回答下方「重新下载修改后的文件」再试（不会重复收费）',
          )
        })
        if (started === visit) end()
        return
      } catch (thrown) {
        if (started !== visit) return
        const { status, retryable } = toApiError(thrown)
        if (status === 404) return end(translate('文档任务已失效，请重新发起'))
        if (!retryable) return end()
        await wait(RETRY_MS)
      }
    }
  }

  function start({ msgId, source, mode, instruction, model, group }: DocOrder): boolean {
    const wish = instruction.trim()
    if (!wish) {
      toast(translate('请填写修改要求'))
      return false
    }
    if (!source.docFileId) {
      toast(translate('原文件已过期（超过 72 小时），请重新上传后再试'))
      return false
    }
    const input = { fileId: source.docFileId, mode, instruction: wish, model, ...(group && { group }) }
    if (userId) writeDocWish(userId, { msgId, mode }, instruction)
    set({ job: { msgId, mode, phase: 'starting', done: 0, total: 0 } })
    void createJob(input, { msgId, mode, source: { name: source.name, exportKind: source.exportKind } })
    return true
  }

  async function createJob(input: DocJobInput, order: Omit<DocJobMarker, 'userId' | 'jobId'>): Promise<void> {
    const started = visit
    const payload = JSON.stringify(input)
    try {
      const { job } = await answerOf(api.docs.createJob(input, submission.keyFor(payload)))
      submission.forget(payload)
      const marker = { ...order, jobId: job.id }
      // Written even when the page has gone on: the next visit brings the paid result home.
      if (userId) {
        writeDocJobMarker({ userId, ...marker })
        writeDocWish(userId, order, null)
      }
      if (started !== visit) return
      toast(translate('任务已受理，正在处理'))
      set({
        job: { msgId: order.msgId, mode: order.mode, phase: 'running', done: 0, total: job.progress.total },
      })
      await followJob(marker)
    } catch (thrown) {
      const error = toApiError(thrown)
      const { code, message } = error
      // Without an answer the job may exist: the same key asks for it, not for another.
      if (endsAttempts(error)) submission.forget(payload)
      if (started !== visit) return
      set({ job: null })
      if (code === 'INSUFFICIENT_BALANCE') {
        set({ balanceText: message || translate('余额不足，无法发起文档修改') })
      } else if (code === 'NOT_FOUND') {
        toast(translate('原文件已过期（超过 72 小时），请重新发送文件后再试'))
      } else toast(message)
    }
  }

  return {
    store,
    open() {
      const opened = {}
      visit = opened
      const marker = leftBehind()
      set({ job: marker && asRunning(marker) })
      if (marker) void followJob(marker)
      return () => {
        if (visit === opened) visit = null
      }
    },
    exportAnswer,
    saveLikeSource,
    wishFor: draft => (userId && readDocWish(userId, draft)) ?? draft.source.instruction,
    start,
    async saveAgain(msgId) {
      const result = held().pendingResults[msgId]
      if (!result) return
      await whileExporting('doc', () =>
        deliver(result, '下载仍未成功，请检查网络后再试（产物保留 72 小时，不会重复收费）'),
      )
    },
    dismissBalance: () => set({ balanceText: null }),
  }
}
