import type { ErrorCode } from '../../../core/api/errorCodes'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { CheckinConfig } from '../../../core/api/types'
import { createApiError, toApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { type CheckinPolicy, policyChanges } from './checkinForm'

/** What the backend says where a save does not go to the present revision. The texts are keys. */
export const REVISION_CONFLICTS = {
  CHECKIN_CONFIG_CONFLICT: '配置已被其他管理员修改，你的输入已保留',
  CHECKIN_REVISION_REQUIRED: '配置版本缺失，请刷新后重试',
} as const satisfies Partial<Record<ErrorCode, string>>

export type RevisionConflict = keyof typeof REVISION_CONFLICTS

export const isRevisionConflict = (code: ErrorCode): code is RevisionConflict =>
  Object.hasOwn(REVISION_CONFLICTS, code)

/** Changes the configuration that was read as `server`, unless it has moved on since. */
export async function savePolicy(
  admin: QichuanApi['admin'],
  policy: CheckinPolicy,
  server: CheckinConfig,
): Promise<CheckinConfig> {
  const { revision: expectedRevision } = server
  if (!expectedRevision) throw conflict('CHECKIN_REVISION_REQUIRED')
  try {
    return await admin.updateCheckinConfig({ expectedRevision, ...policyChanges(policy, server) })
  } catch (failure) {
    const code: RevisionConflict = 'CHECKIN_CONFIG_CONFLICT'
    if (toApiError(failure).code !== code) throw failure
    // It may have been one's own earlier save, which was carried out late and never answered.
    const latest = await onlyReading(admin.checkinConfig())
    if (Object.keys(policyChanges(policy, latest)).length === 0) return latest
    throw failure
  }
}

const conflict = (code: RevisionConflict) =>
  createApiError({ code, message: translate(REVISION_CONFLICTS[code]), status: 428 })
