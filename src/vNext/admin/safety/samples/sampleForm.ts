import {
  type AdminVideoSample,
  VIDEO_RATIOS,
  type VideoRatio,
  type VideoSampleInput,
  type VideoSampleMode,
} from '../../../core/api/types'

export const MAX_TITLE = 60
export const MAX_PROMPT = 4000
export const MAX_TIER_NAME = 60
const MAX_SECONDS = 60

/** Everything as it is typed. */
export interface SampleForm {
  readonly title: string
  readonly prompt: string
  readonly mode: VideoSampleMode
  readonly modelId: string
  readonly modelDisplayName: string
  readonly duration: string
  /** Empty where the model chooses it. */
  readonly ratio: VideoRatio | ''
  readonly generateAudio: boolean
  readonly sortOrder: string
}

export const SAMPLE_RATIOS = ['', ...VIDEO_RATIOS] as const

/** A text key, or the ratio itself. */
export function ratioWord(ratio: string | null): string {
  if (!ratio) return '自动'
  return ratio === 'adaptive' ? '自适应' : ratio
}

const NEW_SAMPLE: SampleForm = {
  title: '',
  prompt: '',
  mode: 'text_to_video',
  modelId: '',
  modelDisplayName: '',
  duration: '5',
  ratio: '',
  generateAudio: true,
  sortOrder: '0',
}

export const sampleForm = (sample: AdminVideoSample | null): SampleForm =>
  sample
    ? {
        title: sample.title,
        prompt: sample.prompt,
        mode: sample.mode,
        modelId: sample.modelId ?? '',
        modelDisplayName: sample.modelDisplayName,
        duration: String(sample.durationSeconds),
        ratio: sample.ratio ?? '',
        generateAudio: sample.generateAudio,
        sortOrder: String(sample.sortOrder),
      }
    : NEW_SAMPLE

export const sampleInput = (form: SampleForm): Required<VideoSampleInput> => ({
  title: form.title.trim(),
  prompt: form.prompt.trim(),
  mode: form.mode,
  modelId: form.modelId.trim() || null,
  modelDisplayName: form.modelDisplayName.trim(),
  durationSeconds: Number(form.duration),
  ratio: form.ratio || null,
  generateAudio: form.generateAudio,
  sortOrder: Number(form.sortOrder),
})

/** What keeps the form from being saved, as a text key. */
export function sampleFault({
  title,
  prompt,
  modelDisplayName,
  duration,
  sortOrder,
}: SampleForm): string | null {
  if (title.trim() === '') return '标题不能为空'
  if (prompt.trim() === '') return '提示词不能为空——「试一试」要靠它回填创作区'
  if (modelDisplayName.trim() === '') return '档位显示名不能为空'
  const seconds = /^\d+$/.test(duration.trim()) ? Number(duration) : 0
  if (seconds < 1 || seconds > MAX_SECONDS) return '时长需为 1–60 的整数秒'
  if (!/^-?\d+$/.test(sortOrder.trim())) return '排序号需为整数'
  return null
}
