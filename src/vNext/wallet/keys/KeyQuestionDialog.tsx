/*
 * Asks for confirmation before keys are rotated, disabled or removed, then starts the matching
 * operation. The page holds the question as plain data, and null means that nothing is being
 * asked. One function turns that data into wording, another into a call on the key operations.
 * Confirming does not close the dialog: that is left to the owner of the question, and until then
 * the dialog shows as pending while an operation is busy.
 */
import type { ApiKey } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { ConfirmDialog } from '../../shell/kit/ui'
import type { KeyOperations } from './list/useKeyOperations'

/** What the page asks before it does something that other programs will notice. */
export type KeyQuestion =
  | { readonly about: 'rotate' | 'disable' | 'remove'; readonly key: ApiKey }
  | { readonly about: 'disableAll' }
  | { readonly about: 'disableMany' | 'removeMany'; readonly keys: readonly ApiKey[] }

/**
 * Title and message are translated already, with names and counts filled in.
 */
interface Wording {
  readonly title: string
  readonly message: string
  /** A text key. */
  readonly confirmText: string
}

interface KeyQuestionDialogProps {
  readonly question: KeyQuestion | null
  readonly operations: KeyOperations
  readonly onCancel: () => void
}

export function KeyQuestionDialog({ question, operations, onCancel }: KeyQuestionDialogProps) {
  const { t } = useI18n()
  // The dialog stays mounted without a question, so it needs some wording even while closed.
  const wording = question ? wordingOf(question, t) : { title: '', message: '', confirmText: '确认' }
  return (
    <ConfirmDialog
      {...wording}
      open={question !== null}
      danger={question?.about !== 'rotate'}
      pending={operations.busy}
      onConfirm={() => question && carryOut(question, operations)}
      onCancel={onCancel}
    />
  )
}

/**
 * The kind of question doubles as the name of the operation: { about: 'disable', key } calls
 * operations.disable(key). A new kind therefore needs an operation of the same name, or a branch
 * of its own like disableAll.
 */
function carryOut(question: KeyQuestion, operations: KeyOperations): void {
  if ('key' in question) operations[question.about](question.key)
  else if ('keys' in question) operations[question.about](question.keys)
  else operations.disableAll()
}

/**
 * Has a case for each kind of question; the declared return type lets the compiler object when a
 * new kind has none.
 */
function wordingOf(question: KeyQuestion, t: ReturnType<typeof useI18n>['t']): Wording {
  const isActive = ({ status }: ApiKey) => status === 'active'
  switch (question.about) {
    case 'rotate':
      return {
        title: t('轮换这把 Key？'),
        message: t('轮换后旧密钥立即失效，正在使用「{name}」的软件需要更换新密钥才能继续调用。', {
          name: question.key.name,
        }),
        confirmText: '轮换',
      }
    case 'disable':
      return {
        title: t('禁用这把 Key？'),
        message: t('禁用后「{name}」将立即无法调用模型。之后可以随时在本页重新启用。', {
          name: question.key.name,
        }),
        confirmText: '禁用',
      }
    case 'remove': {
      // Only an active key gets the extra first line about programs being cut off; for a disabled
      // one the message is the second text alone.
      const { key } = question
      const name = { name: key.name }
      return {
        title: t('删除这把 Key？'),
        message: lines(
          isActive(key) && t('「{name}」还在启用中：删除会先停用它，正在用它的软件会立刻中断。', name),
          t(
            '删除后「{name}」将被永久移除，其历史用量明细不再单独显示（不影响钱包余额与账单）。此操作不可撤销。',
            name,
          ),
        ),
        confirmText: '删除',
      }
    }
    case 'disableAll':
      return {
        title: t('停用全部 Key？'),
        message: t(
          '所有活跃 Key 将立即失效，正在使用它们的软件都会中断调用。适用于怀疑密钥泄漏时一键止血；之后可以再创建新 Key。',
        ),
        confirmText: '全部停用',
      }
    case 'disableMany':
      return {
        title: t('停用所选 {n} 把？', { n: question.keys.length }),
        message: t('停用后这些 Key 将立即无法调用模型，之后可以随时逐把重新启用。'),
        confirmText: '停用所选',
      }
    case 'removeMany': {
      // Counts the chosen keys that are still active. With three chosen and two active, the title
      // says 3 and the first line says 2; with none active that line is left out.
      const m = question.keys.filter(isActive).length
      return {
        title: t('删除所选 {n} 把 Key？', { n: question.keys.length }),
        message: lines(
          m > 0 && t('其中 {m} 把还在启用中，会先停用再删除。', { m }),
          t(
            '删除后这些 Key 将被永久移除，其历史用量明细不再单独显示（不影响钱包余额与账单）。此操作不可撤销。',
          ),
        ),
        confirmText: '删除所选',
      }
    }
  }
}

/**
 * Drops the false that a condition such as m > 0 && … leaves behind, so a skipped sentence makes
 * no empty line.
 */
const lines = (...texts: readonly (string | false)[]): string => texts.filter(Boolean).join('\n')
