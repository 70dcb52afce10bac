import { VIDEO_RATIOS, type VideoRatio } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import { BLOCKED_WORD } from '../../shared/checks'

/** What is asked of a video model. */
export interface VideoWish {
  /** Trimmed. */
  prompt: string
  seconds: number
  ratio: VideoRatio | null
  fromImage: boolean
}

type Rule = readonly [
  code: string,
  message: string,
  isBroken: (wish: VideoWish, has: (capability: string) => boolean) => boolean,
]

const BASIC_RATIOS: readonly VideoRatio[] = ['16:9', '9:16', '1:1']

/** The first broken one is told. */
const RULES: readonly Rule[] = [
  [
    'INVALID_PROMPT',
    '画面描述需为 1–2000 个字符',
    ({ prompt }) => prompt.length === 0 || prompt.length > 2000,
  ],
  [
    'PROMPT_BLOCKED',
    '描述包含不适宜生成的内容，请调整后再试（本次未扣费）',
    ({ prompt }) => prompt.includes(BLOCKED_WORD),
  ],
  [
    'INVALID_SECONDS',
    '视频时长需为 4–15 的整数秒',
    ({ seconds }) => !Number.isInteger(seconds) || seconds < 4 || seconds > 15,
  ],
  [
    'INVALID_RATIO',
    '画幅比例需为 16:9、9:16、1:1、4:3、3:4、21:9 或 adaptive',
    ({ ratio }) => ratio !== null && !VIDEO_RATIOS.includes(ratio),
  ],
  [
    'MODEL_NO_VIDEO_REF',
    '该视频模型尚未认证参考图能力，请改用文生视频或更换模型',
    ({ fromImage }, has) => fromImage && !has('video-image-ref'),
  ],
  [
    'MODEL_VIDEO_RATIO_UNSUPPORTED',
    '该视频模型仅支持 16:9、9:16、1:1 三种画幅',
    ({ ratio }, has) => ratio !== null && has('video-ratio-basic') && !BASIC_RATIOS.includes(ratio),
  ],
  [
    'MODEL_VIDEO_RATIO_FIXED',
    '该视频模型尚未认证自选画幅能力，请使用自动画幅',
    ({ ratio }, has) => ratio !== null && has('video-ratio-fixed'),
  ],
  [
    'MODEL_VIDEO_RATIO_IMAGE_AUTO',
    '该模型图生视频的画幅跟随参考图，请将画幅设为自动',
    ({ ratio, fromImage }, has) => ratio !== null && fromImage && has('video-ratio-image-auto'),
  ],
  [
    'UPSTREAM_REJECTED',
    '该档为图生视频专享，请先上传参考图',
    ({ fromImage }, has) => !fromImage && has('video-image-only'),
  ],
]

const ONLY_SECONDS = /^video-seconds-only-(\d+)$/

export function checkVideoWish(wish: VideoWish, capabilities: readonly string[]): void {
  const has = (capability: string) => capabilities.includes(capability)
  const broken = RULES.find(([, , isBroken]) => isBroken(wish, has))
  if (broken) throw refusal(400, broken[0], broken[1])

  const lengths = capabilities
    .flatMap(capability => ONLY_SECONDS.exec(capability)?.[1] ?? [])
    .map(Number)
    .sort((a, b) => a - b)
  if (lengths.length > 0 && !lengths.includes(wish.seconds)) {
    throw refusal(400, 'UPSTREAM_REJECTED', `该档时长仅支持 ${lengths.join(' 秒或 ')} 秒，请调整时长`)
  }
}

/** Some models decide on the sound themselves. */
export function hasAudio(capabilities: readonly string[], wanted: boolean): boolean {
  return capabilities.includes('video-audio-fixed') ? !capabilities.includes('video-audio-off') : wanted
}
