import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminUser } from '../../../core/api/types'

/** Shows what the backend has just changed of a user. */
export type UserChanged = (userId: string, changed: Partial<AdminUser>) => void

interface ChangeTexts {
  readonly title: string
  /** `{name}` is the user's. */
  readonly message: string
  readonly confirmText: string
  readonly danger?: true
  readonly done: string
  readonly send: (api: QichuanApi, userId: string) => Promise<AdminUser>
}

/** What a user may be or do, changed after one question. All texts are keys. */
export const USER_CHANGES = {
  suspend: {
    title: '停用该用户？',
    message: '停用后「{name}」将无法登录、聊天与调用 API；余额保留，可随时恢复。',
    confirmText: '停用',
    danger: true,
    done: '已停用该用户',
    send: (api, userId) => api.admin.updateUserStatus(userId, 'suspended'),
  },
  restore: {
    title: '恢复该用户？',
    message: '恢复后「{name}」可以重新登录与使用服务。',
    confirmText: '恢复',
    done: '已恢复该用户',
    send: (api, userId) => api.admin.updateUserStatus(userId, 'active'),
  },
  appoint: {
    title: '设为协管员？',
    message:
      '「{name}」将获得协管权限：可查看经营总览、用户列表、反馈、使用明细、账单流水与异常请求，并可查看和修改用户内部备注；调账、充值码、邀请码、公告、模型价格、上游比价、联网密钥与审计记录仍只有你能操作。',
    confirmText: '任命',
    done: '已设为协管员',
    send: (api, userId) => api.admin.setUserRole(userId, 'operator'),
  },
  dismiss: {
    title: '撤销协管员？',
    message: '撤销后「{name}」回到普通用户，无法再进入管理后台。',
    confirmText: '撤销',
    done: '已撤销协管员',
    send: (api, userId) => api.admin.setUserRole(userId, 'user'),
  },
} as const satisfies Record<string, ChangeTexts>

export type UserChange = keyof typeof USER_CHANGES
