import { useId, useState } from 'react'
import type { AdminUser, LedgerEntry } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { API_ERROR_CODES, toApiError, wasRefused } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney } from '../../../shell/kit/format'
import { useLeaveGuard } from '../../../shell/kit/routing/leaveGuard'
import { Field, Form, noop, SegmentedControl, TextInput, useNarrow, useToast } from '../../../shell/kit/ui'
import { EditorDialog } from '../../shared/EditorDialog'
import { type CheckedEditor, useCheckedEditor } from '../../shared/useCheckedEditor'
import {
  ADJUSTMENT_FIELDS,
  type AdjustmentForm,
  differenceTo,
  NO_ADJUSTMENT,
  readAdjustment,
} from './adjustment'
import { balanceText, userName } from './userTexts'

interface WalletAdjustDialogProps {
  readonly user: AdminUser
  /** An earlier adjustment of this user was not confirmed: it may be posted, or still will be. */
  readonly isDoubtful: boolean
  readonly onUnconfirmed: () => void
  readonly onClose: () => void
  /** With the entry that was posted; null when the balance shown may no longer be the user's. */
  readonly onDone: (entry: LedgerEntry | null) => void
}

const MAX_REASON = 500

/** In idempotency keys and drafts. */
export const ADJUSTMENT = 'adjust'

/** Changes a balance by hand. Open while it is mounted, and each opening is an adjustment of its own. */
export function WalletAdjustDialog({
  user,
  isDoubtful,
  onUnconfirmed,
  onClose,
  onDone,
}: WalletAdjustDialogProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [{ availableMicrounits: current }] = useState(user.wallet)

  const editor: CheckedEditor<AdjustmentForm> = useCheckedEditor({
    name: ADJUSTMENT,
    stored: user,
    idOf: ({ id }) => id,
    formOf: () => NO_ADJUSTMENT,
    fields: ADJUSTMENT_FIELDS,
    check: form => readAdjustment(form, user.id, current),
    async send(wanted, { keyFor }) {
      // The same adjustment is known by its key. Another must not come on top of one that may be posted.
      const isKnown = JSON.stringify(wanted) === JSON.stringify(unconfirmed?.input)
      const balance = unconfirmed?.balance ?? current
      const input = mayBePosted && !isKnown ? { expectedCurrentMicrounits: balance, ...wanted } : wanted
      try {
        return await api.admin.adjustWallet(input, keyFor(input))
      } catch (failure) {
        if (!wasRefused(toApiError(failure))) {
          change({ unconfirmed: { input, balance } })
          onUnconfirmed()
        }
        throw failure
      }
    },
    onSaved(entry) {
      toast(t('调账成功，已写入流水与审计'))
      onDone(entry)
    },
    onFail({ code }) {
      if (code !== API_ERROR_CODES.CONFLICT) return false
      toast(t('该用户余额刚发生变化，已刷新列表，请按最新余额重新设定'))
      editor.giveUp()
      onDone(null)
      return true
    },
  })
  const { form, change } = editor
  const { unconfirmed } = form
  const mayBePosted = isDoubtful || unconfirmed !== null

  // To offer that the input be discarded would promise that nothing is posted.
  useLeaveGuard(editor.busy, noop)

  const close = () => (mayBePosted ? onDone(null) : onClose())
  const isTarget = form.mode === 'set'
  const formId = useId()
  const isNarrow = useNarrow()

  return (
    <EditorDialog
      title={t('人工调账 · {name}', { name: userName(user) })}
      submitText={t('确认调账')}
      formId={formId}
      editor={editor}
      dirty={!mayBePosted && (form.amount.trim() !== '' || form.reason.trim() !== '')}
      onClose={close}
    >
      <Form id={formId} onSubmit={editor.save}>
        <p className="qc-hint">
          {t('当前可用余额 {balance} · 调整结果以服务端流水为准', { balance: balanceText(user.wallet) })}
        </p>
        <SegmentedControl
          block
          label={t('调账方式')}
          options={[
            { value: 'delta', label: t('增减调整') },
            { value: 'set', label: t('设为目标余额') },
          ]}
          value={form.mode}
          onChange={mode => change({ mode })}
        />
        <Field
          label={t(isTarget ? '目标余额（元）' : '调整金额（元）')}
          hint={
            isTarget ? <TargetHint target={form.amount} current={current} /> : t('正数增加余额，负数扣减')
          }
        >
          <TextInput
            autoFocus={!isNarrow}
            value={form.amount}
            onChange={amount => change({ amount })}
            // The decimal keyboard of an iPhone has no minus.
            inputMode={isTarget ? 'decimal' : 'text'}
            autoComplete="off"
            placeholder={t(isTarget ? '如 0 或 10' : '如 10 或 -5.5')}
          />
        </Field>
        <Field label={t('原因（必填，写入审计）')}>
          <TextInput
            value={form.reason}
            onChange={reason => change({ reason })}
            maxLength={MAX_REASON}
            autoComplete="off"
            placeholder={t('如：内测体验金补发')}
          />
        </Field>
      </Form>
    </EditorDialog>
  )
}

function TargetHint({ target, current }: { readonly target: string; readonly current: number }) {
  const { t } = useI18n()
  const difference = differenceTo(target, current)
  if (difference === null) return t('输入调整后的最终余额，系统按差额入账')
  if (difference === 0) return t('目标余额与当前一致')
  return t('将按差额入账：{amount}', { amount: formatMoney(difference, { signed: true }) })
}
