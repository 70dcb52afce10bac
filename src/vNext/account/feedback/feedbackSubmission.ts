import type { FeedbackInput } from '../../core/api/types'
import { getNativePlatform } from '../../core/device/platform'
import { APP_BUILD, buildDiagnosticsReport } from '../../core/diagnostics/log'
import { makeIdempotencyKey } from '../../core/idempotency'
import { isRecord } from '../../core/isRecord'
import { dataUrlByteLength } from '../../shell/kit/device/compressImage'

export const FEEDBACK_MAX_CHARS = 2000
export const FEEDBACK_SCREENSHOT_MAX_BYTES = 1.5 * 1024 * 1024

const DIGEST_EDGE = 24

/** What the user has put together. */
export interface FeedbackDraft {
  readonly text: string
  readonly withDiagnostics: boolean
  /** A data address. */
  readonly screenshot: string | null
}

/** Feedback as it was sent. */
export interface FeedbackSubmission {
  readonly key: string
  readonly fingerprint: string
  readonly input: FeedbackInput
}

/** The same feedback goes out again as it was, report and key included, so that it never arrives twice. */
export function prepareFeedback(
  previous: FeedbackSubmission | null,
  draft: FeedbackDraft,
): FeedbackSubmission {
  const fingerprint = feedbackFingerprint(draft)
  if (previous?.fingerprint === fingerprint) return previous
  const input = {
    content: draft.text.trim(),
    appVersion: APP_BUILD.name,
    platform: getNativePlatform(),
    ...(draft.withDiagnostics && { diag: buildDiagnosticsReport() }),
    ...(draft.screenshot && { screenshot: draft.screenshot }),
  }
  return { key: makeIdempotencyKey('feedback'), fingerprint, input }
}

export const isSubmission = (stored: unknown): stored is FeedbackSubmission =>
  isRecord(stored) && isRecord(stored.input) && typeof stored.key === 'string'

export function feedbackFingerprint({ text, withDiagnostics, screenshot }: FeedbackDraft): string {
  return [withDiagnostics ? 'diag' : 'plain', screenshotDigest(screenshot), text.trim()].join('\n')
}

/** Tells two screenshots apart without keeping a second copy of either. */
export function screenshotDigest(dataUrl: string | null): string {
  if (!dataUrl) return ''
  const comma = dataUrl.indexOf(',')
  const media = comma > 0 ? dataUrl.slice('data:'.length, comma) : ''
  const payload = dataUrl.slice(comma + 1)
  const edges = [payload.slice(0, DIGEST_EDGE), payload.slice(-DIGEST_EDGE)]
  return [media, dataUrlByteLength(dataUrl), ...edges].join(':')
}
