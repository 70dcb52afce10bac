import type { MockScenarioId } from '../../core/demo/scenarios'
import type { ApiError } from '../../core/errors'
import { networkError, refusal } from './errors'

interface Timing {
  /** Milliseconds, normally and on a slow network. */
  readonly wait: readonly [normal: number, slow: number]
  /** How the operation fails while requests fail; without it, it answers as ever. */
  readonly failure?: () => ApiError
}

const steady = (ms: number) => ({ wait: [ms, ms] }) as const satisfies Timing

/** Waits and failures of the operations that do not simply run as a read or a write. */
export const TIMINGS = {
  read: { wait: [400, 2200], failure: networkError },
  write: { wait: [600, 2600], failure: networkError },

  'images.generate': {
    wait: [1200, 3200],
    failure: () => refusal(502, 'UPSTREAM_ERROR', '上游绘图服务暂时不可用，请稍后重试', true),
  },
  'videos.generate': {
    wait: [900, 2600],
    failure: () => refusal(502, 'UPSTREAM_ERROR', '上游视频服务暂时不可用，请稍后重试', true),
  },
  'videos.uploadReferenceImage': steady(400),
  'videos.storyboard': { wait: [1100, 2200] },
  'videos.compose': steady(700),
  'videos.sampleContent': steady(200),

  'docs.upload': { wait: [300, 1500] },
  'docs.createJob': steady(300),
  'docs.job': steady(500),
  'docs.content': steady(200),

  'chat.stream': { wait: [500, 1800] },
  'chat.chunk': { wait: [90, 320] },
  'tools.fetchUrl': {
    wait: [600, 2600],
    failure: () => refusal(502, 'FETCH_FAILED', '无法读取该链接，请稍后再试', true),
  },
  'speech.transcribe': { wait: [700, 3200], failure: networkError },
  'feedback.submit': { wait: [300, 2600], failure: networkError },
  'feedback.markSeen': steady(120),
  'inbox.poll': { wait: [150, 1200], failure: networkError },
  'announcements.imageContent': steady(120),
  'notices.imageContent': steady(120),
  'notices.markSeen': steady(120),
  'roleplay.mediaContent': steady(150),

  'admin.announcementImageContent': steady(120),
  'admin.noticeImageContent': steady(120),
  'admin.roleplayMediaContent': steady(150),
  'admin.videoSampleContent': steady(200),
  'admin.generateRoleplayGreetingAudio': { wait: [900, 2000] },
} as const satisfies Record<string, Timing>

export type TimedOperation = keyof typeof TIMINGS

export const waitOf = (operation: TimedOperation, scenario: MockScenarioId): number =>
  TIMINGS[operation].wait[scenario === 'slow' ? 1 : 0]

export function failureOf(operation: TimedOperation, scenario: MockScenarioId): ApiError | null {
  const timing: Timing = TIMINGS[operation]
  return scenario === 'error' ? (timing.failure?.() ?? null) : null
}
