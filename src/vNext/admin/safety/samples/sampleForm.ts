/*
 * Holds the sample form as typed text and turns it into what the API takes. A stored sample, or
 * null for a new one, becomes a form through sampleForm; on saving, checkSample first asks
 * sampleFault and builds the input with sampleInput only if nothing is wrong. SAMPLE_FIELDS
 * describes the same fields to the code that compares and names changes.
 */
import {
  type AdminVideoSample,
  VIDEO_RATIOS,
  type VideoRatio,
  type VideoSampleInput,
  type VideoSampleMode,
} from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import type { SharedFields } from '../../../shell/kit/data/mergeChanges'
import type { Checked } from '../../shared/useCheckedEditor'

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
  /**
   * Kept as text, like sortOrder, so that an empty or half-typed number can stand in the field
   * until sampleFault judges it.
   */
  readonly duration: string
  /** Empty where the model chooses it. */
  readonly ratio: VideoRatio | ''
  readonly generateAudio: boolean
  readonly sortOrder: string
}

/** Text keys. */
export const SAMPLE_MODES = {
  text_to_video: '文生视频',
  video_ref: '参考视频续接',
} as const satisfies Record<VideoSampleMode, string>

export const SAMPLE_RATIOS = ['', ...VIDEO_RATIOS] as const

/** A text key, or the ratio itself. */
export function ratioWord(ratio: string | null): string {
  // Null from a stored sample and the form's empty choice end here alike, so both read as
  // automatic.
  if (!ratio) return '自动'
  return ratio === 'adaptive' ? '自适应' : ratio
}

/**
 * Does not pass sampleFault as it stands: title, prompt and tier name have to be typed first.
 */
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

/**
 * Nulls become empty text for the fields; sampleInput turns them back into null.
 */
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

const trimmed = (text: string) => text.trim()

/**
 * Where meaning is given, it trims as sampleInput does, so blanks around a text make no difference
 * to what the field means.
 */
export const SAMPLE_FIELDS: SharedFields<SampleForm> = {
  title: { label: '标题', meaning: trimmed },
  prompt: { label: '提示词', meaning: trimmed },
  mode: { label: '玩法', show: mode => translate(SAMPLE_MODES[mode]) },
  modelId: { label: '档位 id（选填）', meaning: trimmed },
  modelDisplayName: { label: '档位显示名', meaning: trimmed },
  duration: { label: '时长（秒）', meaning: trimmed },
  ratio: { label: '比例', show: ratio => translate(ratioWord(ratio)) },
  generateAudio: { label: '生成音频', show: isOn => translate(isOn ? '开' : '关') },
  sortOrder: { label: '排序号', meaning: trimmed },
}

/**
 * Expects a form that passed sampleFault, since Number would take an empty duration as 0 and "5.5"
 * as 5.5. Blanks need no trimming for Number: " 7 " gives 7.
 */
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
  // The checks run from top to bottom and the first fault wins, so only one message is shown at a
  // time.
  if (title.trim() === '') return '标题不能为空'
  if (prompt.trim() === '') return '提示词不能为空——「试一试」要靠它回填创作区'
  if (modelDisplayName.trim() === '') return '档位显示名不能为空'
  // The digits are tested first because Number alone would read "1e1" as 10. Anything else, such
  // as "5.5" or an empty field, becomes 0 and fails the range below, as 61 does.
  const seconds = /^\d+$/.test(duration.trim()) ? Number(duration) : 0
  if (seconds < 1 || seconds > MAX_SECONDS) return '时长需为 1–60 的整数秒'
  // A minus is allowed: "-3" passes, while "1.5" and a lone "-" do not.
  if (!/^-?\d+$/.test(sortOrder.trim())) return '排序号需为整数'
  return null
}

export function checkSample(form: SampleForm): Checked<Required<VideoSampleInput>, SampleForm> {
  const fault = sampleFault(form)
  return fault === null ? { input: sampleInput(form) } : { fault }
}
