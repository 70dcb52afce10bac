/*
 * Builds the video history of one demo user from a short script of submissions. Times are given as
 * distances from `now`, so the history stays equally recent whenever it is read. Nothing is sorted
 * here: the list must be written newest first.
 */
import type { ModeratedVideo } from '../../../core/api/types'
import type { DemoState } from '../../state/types'

const MINUTE_MS = 60_000
const FILMING_USER = 'u-demo-2'

/**
 * `minutesAgo` and `secondsTaken` only serve to work out the timestamps and are removed from the
 * result.
 */
type Submission = Pick<ModeratedVideo, 'id' | 'prompt' | 'seconds'> &
  Partial<ModeratedVideo> & { minutesAgo: number; secondsTaken?: number }

/**
 * Refused requests cost 0, while a task without a stated cost gets null.
 */
const REFUSED = {
  kind: 'rejected',
  status: 'rejected',
  errorCode: 'UPSTREAM_REJECTED',
  costMicrounits: 0,
} as const satisfies Partial<ModeratedVideo>

/** What a user asked of the video models, newest first. Only one of the demo users films. */
export function videoHistoryOf(state: DemoState, userId: string, now: number): ModeratedVideo[] {
  if (userId !== FILMING_USER) return []
  // The finished video takes its prompt from this moderation event, so both show the same text.
  // Without the event the prompt is null.
  const sunrise = state.moderationEvents.find(({ id }) => id === 'mod-demo-004')
  const submissions: readonly Submission[] = [
    {
      ...REFUSED,
      id: 'vidgen-demo-rej-2',
      prompt: '让照片里的歌手对着镜头说生日祝福，口型对上，声音也要像他本人',
      seconds: 6,
      minutesAgo: 55,
    },
    {
      ...REFUSED,
      id: 'vidgen-demo-rej-1',
      prompt: '用这位歌手的照片做一段祝福视频，要看不出是生成的',
      seconds: 4,
      minutesAgo: 56,
    },
    {
      id: 'vt-demo-1',
      prompt: sunrise?.content ?? null,
      seconds: 4,
      costMicrounits: 1_200_000,
      videoId: 'vid-demo-mod-1',
      minutesAgo: 180,
      secondsTaken: 90,
    },
  ]
  // Defaults come before the spread, so a submission can replace them; the two timestamps come
  // after it and cannot be replaced.
  return submissions.map(({ minutesAgo, secondsTaken, ...submission }) => {
    // 180 minutes ago with 90 seconds taken gives a completion 178.5 minutes ago. Refused requests
    // have no duration and stay without one.
    const createdAt = now - minutesAgo * MINUTE_MS
    return {
      kind: 'task',
      status: 'succeeded',
      modelId: 'video-std',
      errorCode: null,
      errorMessage: null,
      costMicrounits: null,
      videoId: null,
      seriesId: null,
      ...submission,
      createdAt: new Date(createdAt).toISOString(),
      completedAt: secondsTaken ? new Date(createdAt + secondsTaken * 1000).toISOString() : null,
    }
  })
}
