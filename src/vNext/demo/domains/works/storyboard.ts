import type { StoryboardInput, StoryboardResult, VideoSeries } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { BLOCKED_WORD } from '../../shared/checks'
import { cutText } from '../../shared/cutText'
import { requireModel } from '../../shared/records'
import { insufficientBalance, moveMoney } from './charges'

const COST = 6000
const PROTAGONIST = '林小禾'

/** Turns a story into the shots of a new series. */
export function createStoryboard(context: DemoContext, input: StoryboardInput): StoryboardResult {
  const { state, nowText } = context
  const story = input.story.trim()
  if (story.length < 1 || story.length > 1000) throw refusal(400, 'INVALID_STORY', '故事需为 1-1000 字')
  if (!Number.isInteger(input.shots) || input.shots < 3 || input.shots > 6) {
    throw refusal(400, 'INVALID_SHOTS', '镜头数需为 3-6 的整数')
  }
  if (story.includes(BLOCKED_WORD)) {
    throw refusal(400, 'PROMPT_BLOCKED', '故事包含不适宜生成的内容，请调整后再试（本次未扣费）')
  }
  if (!requireModel(state, input.model).capabilities.includes('text')) {
    throw refusal(422, 'MODEL_NOT_CHAT', '该模型不支持文字对话，请换一个聊天模型来生成分镜')
  }
  if (state.wallet.availableMicrounits < COST) throw insufficientBalance()

  const head = cutText(story.replace(/\s+/g, ' '), 0, 20)
  const series: VideoSeries = {
    id: `vser-${randomUuid()}`,
    title: cutText(head, 0, 14),
    story,
    characterCard: `主角${PROTAGONIST}：短发，穿浅蓝衬衫和米色长裤`,
    createdAt: nowText(),
  }
  state.videoSeries = [series, ...state.videoSeries]
  const wallet = moveMoney(context, 'charge', {
    cost: COST,
    referenceType: 'storyboard',
    referenceId: series.id,
    description: `分镜扩写 ${input.shots} 镜`,
  })
  return {
    seriesId: series.id,
    title: series.title,
    characterCard: series.characterCard,
    shots: Array.from({ length: input.shots }, (_, index) => ({
      prompt: `近景：短发、穿浅蓝衬衫和米色长裤的${PROTAGONIST}。${head}——第 ${index + 1} 镜`,
      line: index === 0 ? '故事，从这里开始。' : '',
    })),
    costMicrounits: COST,
    wallet,
  }
}
