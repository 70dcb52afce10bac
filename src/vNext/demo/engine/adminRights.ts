import type { QichuanApi } from '../../core/api/QichuanApi'
import type { UserRole } from '../../core/api/types'
import type { DemoContext } from './context'
import { adminForbiddenError } from './errors'

type AdminApi = QichuanApi['admin']

/** What operators may do in the console: look, keep notes about users and answer feedback. */
const OPERATOR_OPERATIONS = [
  'overview',
  'activeUsers',
  'activeModels',
  'errors',
  'modelHealth',
  'users',
  'setUserNote',
  'usage',
  'ledger',
  'anomalies',
  'feedbackList',
  'feedbackDiag',
  'feedbackScreenshot',
  'feedbackReplies',
  'createFeedbackReply',
  'feedbackUnreadCount',
  'markFeedbackSeen',
] as const satisfies (keyof AdminApi)[]

const mayCall = (role: UserRole, operation: string) =>
  role === 'admin' || (role === 'operator' && OPERATOR_OPERATIONS.some(name => name === operation))

/** The console's operations, refused to whoever has no right to them at the moment of the call. */
export function withAdminRights(admin: AdminApi, { state, begin }: DemoContext): AdminApi {
  const refuse = async () => {
    await begin('read')
    throw adminForbiddenError()
  }
  const guarded = Object.entries<(...args: never[]) => unknown>({ ...admin }).map(([name, operation]) => [
    name,
    (...args: never[]) => (mayCall(state.me.role, name) ? operation(...args) : refuse()),
  ])
  return Object.fromEntries(guarded) as AdminApi
}
