import type { InviteInput } from '../../../core/api/types'
import { dayEndIso } from '../../../shell/kit/format'
import type { Checked } from '../../shared/useCheckedEditor'

/** The form as it is filled in. */
export interface NewInviteForm {
  readonly label: string
  readonly maxUses: string
  readonly expiry: string
  /** A day was typed, but not to its end. */
  readonly isExpiryIncomplete: boolean
  readonly code: string
  /** In the order in which they were chosen. */
  readonly groupIds: readonly string[]
}

export const MAX_LABEL_LENGTH = 100
export const MAX_CODE_LENGTH = 64
const MAX_USES = 10_000
const CUSTOM_CODE = /^[A-Za-z0-9][A-Za-z0-9-]{4,62}[A-Za-z0-9]$/

export const EMPTY_INVITE_FORM: NewInviteForm = {
  label: '',
  maxUses: '50',
  expiry: '',
  isExpiryIncomplete: false,
  code: '',
  groupIds: [],
}

/** What the form asks for, or the first thing that is wrong with it. */
export function readNewInviteForm(form: NewInviteForm): Checked<InviteInput, NewInviteForm> {
  const maxUses = /^\d+$/.test(form.maxUses.trim()) ? Number(form.maxUses) : 0
  if (maxUses < 1 || maxUses > MAX_USES) return { fault: '使用上限需为 1–10000 的整数' }

  const label = form.label.trim()
  if (label.length > MAX_LABEL_LENGTH) return { fault: '标签最长 100 字' }

  const code = form.code.trim()
  if (code && !CUSTOM_CODE.test(code)) {
    return { fault: '自定义码限 6–64 位字母/数字/连字符，首尾不能是连字符' }
  }

  // A day that cannot be read must not become a code that never expires.
  const expiresAt = form.isExpiryIncomplete ? null : dayEndIso(form.expiry)
  if (!expiresAt && (form.expiry || form.isExpiryIncomplete)) {
    return { fault: '「有效期至」日期格式不对（需 YYYY-MM-DD），请重新选择' }
  }
  return {
    input: {
      ...(label && { label }),
      maxUses,
      ...(expiresAt && { expiresAt }),
      ...(code && { code }),
      ...(form.groupIds.length > 0 && { modelGroupIds: [...form.groupIds] }),
    },
  }
}
