import type { AutoProbeSettings } from '../../core/api/types'

/** The health probe's settings: one record for the whole page, whichever client changes it. */
export const autoProbeSettings: Omit<AutoProbeSettings, 'channels'> = {
  enabled: false,
  intervalMinutes: 10,
  lastSweepAt: null,
  timeoutRetry: true,
  skipChannelIds: [],
}

/** What the last sweep found. */
export function autoProbeResults(): AutoProbeSettings['channels'] {
  const probedAt = autoProbeSettings.lastSweepAt
  if (probedAt === null) return []
  return [
    { channelId: 1, channelName: '主渠道甲', success: true, latencyMs: 640, message: null, probedAt },
    {
      channelId: 3,
      channelName: '备用渠道乙',
      success: false,
      latencyMs: null,
      message: '网关应答 502',
      probedAt,
    },
  ]
}
