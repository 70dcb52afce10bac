/*
 * Plays through document editing, dictation and page reading without a server. Uploaded files,
 * jobs and their results live in two maps inside the domain, while the money is taken from the
 * wallet in the shared state. The path is upload, create a job, poll it until it ends, then fetch
 * the result's content; there is no timer, so a job that nobody polls stays in progress. Dictation
 * and page reading keep nothing between calls.
 */
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { DocJob, DocJobMode } from '../../core/api/types'
import { dataUrlToBlob } from '../engine/blobs'
import type { DemoContext } from '../engine/context'
import { copyRecords } from '../engine/copies'
import { HOUR_MS } from '../engine/days'
import { notFoundError, refusal } from '../engine/errors'
import { randomUuid } from '../engine/ids'
import { DEMO_TRANSCRIPTS } from '../shared/constants'
import { changeWallet } from '../shared/money'

const JOB_COST = 20_000
/** The poll at which a job ends. */
const LAST_POLL = 2
const CHARS_PER_STEP = 6000
const FILE_LIFETIME_HOURS = 72
/**
 * Accepts parameters such as `;codecs=opus` between type and base64 mark, and the final dot
 * demands at least one character of data.
 */
const AUDIO_URL = /^data:audio\/[\w.+-]+(;[^;,=]+=[^;,]+)*;base64,./i

interface StoredFile {
  id: string
  name: string
  mime: string
  byteSize: number
  extractedText: string
  read(): Blob
}

/**
 * There is no status field: a job runs as long as it has no result and hasn't failed, and the
 * status shown to callers is derived from those two.
 */
interface StoredJob {
  id: string
  mode: DocJobMode
  source: StoredFile
  modelId: string
  polls: number
  /** How many steps the document takes. */
  total: number
  result: StoredFile | null
  failed: boolean
  createdAt: string
  completedAt: string | null
}

/** Document editing, dictation and reading a web page for a question. */
export function createDocumentsDomain(context: DemoContext) {
  return {
    docs: createDocOperations(context),
    speech: createSpeechOperations(context),
    tools: createToolOperations(context),
  } satisfies Pick<QichuanApi, 'docs' | 'speech' | 'tools'>
}

function createDocOperations(context: DemoContext) {
  const { state, clock, begin, idempotent, nowText } = context
  // Both maps belong to this one domain object and are lost with it.
  const files = new Map<string, StoredFile>()
  const jobs = new Map<string, StoredJob>()

  function findFile(fileId: string): StoredFile {
    const file = files.get(fileId)
    if (!file) throw notFoundError('文件')
    return file
  }

  function storeFile(file: Omit<StoredFile, 'id'>): StoredFile {
    const stored = { id: randomUuid(), ...file }
    files.set(stored.id, stored)
    return stored
  }

  return {
    upload: (body, key) =>
      idempotent('docfile-upload', key, body, async () => {
        await begin('docs.upload')
        const { name, dataBase64, extractedText = '' } = body
        // `||` and not `??`, because a blank type must fall back too.
        const mime = body.mime || 'application/octet-stream'
        const { id, byteSize } = storeFile({
          name,
          mime,
          byteSize: byteSizeOf(dataBase64.length),
          extractedText,
          // The blob is built at each read. The type is left out of the data URL and set by
          // `typed`, so it doesn't have to survive the parsing of that URL.
          read: () => typed(dataUrlToBlob(`data:;base64,${dataBase64}`), mime),
        })
        const expiresAt = new Date(clock.now() + FILE_LIFETIME_HOURS * HOUR_MS).toISOString()
        return { id, name, byteSize, expiresAt }
      }),

    createJob: (body, key) =>
      idempotent('docjob', key, body, async () => {
        await begin('docs.createJob')
        const source = findFile(body.fileId)
        // One job at a time for the whole domain, whichever file it works on. Ended jobs stay in
        // the map for later polls but no longer block.
        if ([...jobs.values()].some(isRunning)) {
          throw refusal(409, 'DOC_JOB_BUSY', '已有正在进行的文档任务，请等它完成后再发起')
        }
        // This only makes sure that the cost can be met; the money is taken in `job`, when the
        // work succeeds.
        if (state.wallet.availableMicrounits < JOB_COST) {
          throw refusal(402, 'INSUFFICIENT_BALANCE', '可用余额不足，请先充值')
        }
        // The total is at least 1, because an empty text counts as one character: 0 to 6000
        // characters make one step, 6001 make two.
        const job: StoredJob = {
          id: `docjob-${randomUuid()}`,
          mode: body.mode,
          source,
          modelId: body.model,
          polls: 0,
          total: Math.ceil((source.extractedText.length || 1) / CHARS_PER_STEP),
          result: null,
          failed: false,
          createdAt: nowText(),
          completedAt: null,
        }
        jobs.set(job.id, job)
        return { job: jobView(job), estimatedCostMicrounits: JOB_COST, wallet: state.wallet }
      }),

    async job(jobId) {
      const scenario = await begin('docs.job')
      const job = jobs.get(jobId)
      if (!job) throw notFoundError('任务')
      // The counter rises only while the job runs, so the block is entered once per job, at its
      // second poll. That is what keeps later polls from charging again.
      if (isRunning(job) && ++job.polls >= LAST_POLL) {
        job.completedAt = nowText()
        if (scenario === 'streamfail') {
          job.failed = true
        } else {
          // The result and the charge go together: a failed job reaches neither.
          job.result = storeFile(resultOf(job))
          changeWallet(context, { availableMicrounits: -JOB_COST })
        }
      }
      // Spreading null adds nothing, so the answer has a `wallet` field only once there is a
      // result.
      return { job: jobView(job), ...(job.result && { wallet: copyRecords(state.wallet) }) }
    },

    async content(fileId) {
      await begin('docs.content')
      // Uploads and results share one map, so either kind of id works here.
      return findFile(fileId).read()
    },
  } satisfies QichuanApi['docs']
}

const isRunning = ({ result, failed }: StoredJob) => !result && !failed

/**
 * Four base64 characters carry three bytes, so 8 give 6. Padding is counted as data, which makes
 * this an upper bound.
 */
const byteSizeOf = (base64Length: number) => Math.floor((base64Length * 3) / 4)

/** The same bytes under the whole content type, parameters included. */
const typed = (blob: Blob, type: string) => new Blob([blob], { type })

function resultOf({ mode, source }: StoredJob): Omit<StoredFile, 'id'> {
  // The greedy stem runs up to the last dot: '合同.v2.docx' splits into '合同.v2' and '.docx'. A name
  // without a dot, or with its only dot in front, doesn't match and is taken whole, with no
  // extension.
  const [, stem = source.name, extension = ''] = /^(.+)(\.[^.]+)$/s.exec(source.name) ?? []
  if (mode === 'inplace') {
    return { ...source, name: `${stem}-原样式修改版${extension}`, extractedText: '' }
  }
  const mime = 'text/markdown; charset=utf-8'
  // Built at once and not on reading, since its size in bytes is needed for the record.
  const blob = new Blob([`【已按要求修改】\n\n${source.extractedText}`], { type: mime })
  return { name: `${stem}-修改版.md`, mime, byteSize: blob.size, extractedText: '', read: () => blob }
}

function jobView(job: StoredJob): DocJob {
  const { id, mode, source, modelId, polls, total, result, failed, createdAt, completedAt } = job
  // Until it succeeds, a job shows at most one step less than the total. With one step the first
  // poll shows 0 of 1; with three it shows 1 of 3, and success jumps to 3 of 3.
  return {
    id,
    mode,
    status: failed ? 'failed' : result ? 'succeeded' : 'processing',
    fileId: source.id,
    fileName: source.name,
    modelId,
    progress: { done: result ? total : Math.min(polls, total - 1), total },
    changedNodes: result && mode === 'inplace' ? 1 : 0,
    costMicrounits: result ? JOB_COST : 0,
    resultFileId: result?.id ?? null,
    resultName: result?.name ?? null,
    resultMime: result?.mime ?? null,
    resultBytes: result?.byteSize ?? null,
    errorMessage: failed ? '上游处理失败（演示场景），本次不计费' : null,
    createdAt,
    completedAt,
  }
}

function createSpeechOperations({ begin }: DemoContext) {
  return {
    async transcribe({ audio }) {
      const scenario = await begin('speech.transcribe')
      if (!AUDIO_URL.test(audio)) throw refusal(400, 'INVALID_AUDIO', '音频格式不支持')
      // Tested after the format, so malformed audio gets the 400 in this scenario too.
      if (scenario === 'empty') throw refusal(422, 'TRANSCRIBE_EMPTY', '没听清，请再说一次', true)
      // The remainder of the length picks the sentence, so the same recording gives the same text
      // each time.
      const text = DEMO_TRANSCRIPTS[audio.length % DEMO_TRANSCRIPTS.length] ?? DEMO_TRANSCRIPTS[0]
      return { text, model: 'FunAudioLLM/SenseVoiceSmall' }
    },
  } satisfies QichuanApi['speech']
}

function createToolOperations({ begin }: DemoContext) {
  return {
    async fetchUrl(url) {
      // Comes before the address is parsed, so a failure set by the scenario is reported ahead of
      // a malformed address.
      await begin('tools.fetchUrl')
      const host = hostOf(url)
      const text =
        `（演示抓取）来自 ${host} 的网页正文。当前为演示模式，正文为占位内容；` +
        '接入正式服务后，这里会是后端抓取到的真实网页文字。'
      return { url, title: `${host} 的页面`, text, truncated: false, bytes: text.length }
    },
  } satisfies QichuanApi['tools']
}

function hostOf(url: string): string {
  try {
    // The constructor throws on text without a scheme, such as 'example.com'; the catch turns that
    // into a refusal that callers can recognise by its code.
    return new URL(url).hostname
  } catch {
    throw refusal(400, 'INVALID_URL', '链接格式不正确')
  }
}
