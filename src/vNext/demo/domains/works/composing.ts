import type { ComposeInput, ComposeTask, VideoTask } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { copyRecords } from '../../engine/copies'
import { notFoundError, refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { BLOCKED_WORD } from '../../shared/checks'
import type { ComposeTaskEntry, DemoState } from '../../state/types'
import { type Charge, insufficientBalance, moveMoney } from './charges'
import { addVideo } from './finishedVideo'
import { findSeries } from './videoTasks'

const MIN_SHOTS = 2
const MAX_SHOTS = 12
const MAX_LINE_CHARS = 200
/** The poll that finishes a film. */
const LAST_POLL = 2

const findShot = ({ videoTasks }: DemoState, taskId: string): VideoTask | undefined =>
  videoTasks.find(({ task }) => task.id === taskId)?.task

function checkShots(state: DemoState, seriesId: string, taskIds: readonly string[]): void {
  const isList = Array.isArray(taskIds) && taskIds.length >= MIN_SHOTS && taskIds.length <= MAX_SHOTS
  if (!isList || new Set(taskIds).size !== taskIds.length) {
    throw refusal(400, 'INVALID_SHOT_LIST', `请选择 ${MIN_SHOTS}-${MAX_SHOTS} 个不重复的镜头`)
  }
  taskIds.forEach((taskId, index) => {
    const name = `第 ${index + 1} 镜`
    const shot = findShot(state, taskId)
    if (!shot) throw refusal(404, 'SHOT_NOT_FOUND', `${name}不存在`)
    if (shot.seriesId !== seriesId) throw refusal(400, 'SHOT_NOT_IN_SERIES', `${name}不属于本剧集`)
    if (shot.status !== 'succeeded') {
      throw refusal(400, 'SHOT_NOT_READY', `${name}还没生成完成，请等它完成后再合成`)
    }
  })
}

/** How many characters the voice reads, and what that costs. */
function priceDubbing({ models, wallet }: DemoState, { shotTaskIds, dub }: ComposeInput) {
  if (!dub) return { charCount: 0, cost: 0 }
  const model = models.find(({ id }) => id === dub.model)
  const price = model?.ttsPricePerKcharMicrounits
  if (!model?.capabilities.includes('tts') || !price) {
    throw refusal(400, 'MODEL_NO_TTS', '该模型不支持配音，请选择配音模型')
  }

  let charCount = 0
  for (const [taskId, text] of Object.entries(dub.lines)) {
    const position = shotTaskIds.indexOf(taskId) + 1
    if (position === 0) throw refusal(400, 'INVALID_DUB', '台词里有不在镜头清单中的条目')
    const lineChars = Array.from(text.trim()).length
    if (lineChars > MAX_LINE_CHARS) {
      throw refusal(400, 'INVALID_DUB', `第 ${position} 镜台词超过 ${MAX_LINE_CHARS} 字`)
    }
    if (text.includes(BLOCKED_WORD)) {
      throw refusal(
        400,
        'PROMPT_BLOCKED',
        `第 ${position} 镜台词：包含不适宜生成的内容，请调整后再试（本次未扣费）`,
      )
    }
    charCount += lineChars
  }
  if (charCount === 0) {
    throw refusal(400, 'INVALID_DUB', '开了配音但没有任何一条台词，请填写台词或关掉配音')
  }

  const cost = Math.ceil((charCount * price) / 1000)
  if (wallet.availableMicrounits < cost) throw insufficientBalance('余额不足以支付本次配音')
  return { charCount, cost }
}

const dubbingCharge = (task: ComposeTask, cost: number, verb: string, note = ''): Charge => ({
  cost,
  referenceType: 'video_compose',
  referenceId: task.id,
  description: `${verb} ${task.dubCharCount} 字${note}`,
})

/** Begins to join the finished shots of a series into one film. */
export function composeFilm(context: DemoContext, seriesId: string, input: ComposeInput) {
  const { state, nowText } = context
  findSeries(state, seriesId)
  checkShots(state, seriesId, input.shotTaskIds)
  const { charCount, cost } = priceDubbing(state, input)

  const task: ComposeTask = {
    id: `vcmp-${randomUuid()}`,
    seriesId,
    status: 'processing',
    shotTaskIds: [...input.shotTaskIds],
    dubbed: input.dub !== undefined,
    dubCharCount: charCount,
    createdAt: nowText(),
    completedAt: null,
  }
  if (cost > 0) moveMoney(context, 'reserve', dubbingCharge(task, cost, '配音', ' · 预扣冻结'))
  state.composeTasks = [{ task, polls: 0, doneAfter: LAST_POLL, dubCost: cost }, ...state.composeTasks]
  return { task, wallet: state.wallet }
}

/** Looks after a film; the last look finishes it. */
export function pollFilm(context: DemoContext, taskId: string): ComposeTask {
  const entry = context.state.composeTasks.find(({ task }) => task.id === taskId)
  if (!entry) throw notFoundError('合成任务')
  if (entry.task.status === 'processing' && ++entry.polls >= entry.doneAfter) finishFilm(context, entry)
  return entry.task
}

function finishFilm(context: DemoContext, { task, dubCost }: ComposeTaskEntry): void {
  const { state, nowText } = context
  const [firstShotId = ''] = task.shotTaskIds
  const firstShot = findShot(state, firstShotId)
  const video = addVideo(context, {
    prompt: `${findSeries(state, task.seriesId).title}（${task.shotTaskIds.length} 镜合成）`,
    modelId: firstShot?.modelId ?? '',
    ratio: firstShot?.ratio ?? null,
    costMicrounits: dubCost,
  })
  task.status = 'succeeded'
  task.completedAt = nowText()
  task.dubCostMicrounits = dubCost
  task.video = copyRecords(video)
  if (dubCost > 0) moveMoney(context, 'settle', dubbingCharge(task, dubCost, '合成配音'))
}
