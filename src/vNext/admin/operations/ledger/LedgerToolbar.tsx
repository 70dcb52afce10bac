import { Funnel, X } from 'lucide-react'
import type { AdminLedgerPage } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney } from '../../../shell/kit/format'
import { Button, classes, DateInput, FieldError, Select } from '../../../shell/kit/ui'
import { SearchWithButton } from '../../shared/SearchWithButton'
import { type Days, isBackwards, type LedgerFilter, type ListedLedger, withDays } from './ledgerFilter'
import { ADMIN_LEDGER_TYPE_FILTERS, ADMIN_LEDGER_TYPE_LABELS } from './ledgerTypes'

interface LedgerToolbarProps {
  readonly filter: LedgerFilter
  readonly onChange: (next: (filter: LedgerFilter) => LedgerFilter) => void
  /** The one user whose entries are listed, once the backend has told of them. */
  readonly user: AdminLedgerPage['filterUser']
}

export function LedgerToolbar({ filter, onChange, user }: LedgerToolbarProps) {
  const { t } = useI18n()
  const { text, days, listed } = filter
  const list = (next: Partial<ListedLedger>) =>
    onChange(now => ({ ...now, listed: { ...now.listed, ...next } }))
  const setDays = (next: Partial<Days>) => onChange(now => withDays(now, { ...now.days, ...next }))

  return (
    <div>
      <div className="qc-toolbar qc-flows-bar">
        <SearchWithButton
          label={t('搜索用户')}
          placeholder={t('按邮箱或昵称搜索用户')}
          text={text}
          onChange={text => onChange(now => ({ ...now, text }))}
          onSearch={wanted => {
            // Words that were never searched for can be cleared without loading the list anew.
            const isTakenBack = wanted !== text && listed.query === ''
            if (!isTakenBack) list({ query: wanted.trim() })
          }}
        />
        <i className="qc-spacer" />
        {listed.userId && <UserChip user={user} onRemove={() => list({ userId: '' })} />}
        <span className="qc-flows-days">
          <DateInput
            small
            aria-label={t('开始日期')}
            title={t('开始日期')}
            value={days.start}
            max={days.end || undefined}
            onChange={start => setDays({ start })}
          />
          –
          <DateInput
            small
            aria-label={t('结束日期')}
            title={t('结束日期')}
            value={days.end}
            min={days.start || undefined}
            onChange={end => setDays({ end })}
          />
        </span>
        <Button
          small
          variant="text"
          className={classes('qc-flows-undate', !days.start && !days.end && 'is-hidden')}
          onClick={() => setDays({ start: '', end: '' })}
        >
          {t('清除日期')}
        </Button>
        <Select
          caption={t('类型')}
          aria-label={t('按类型筛选')}
          value={listed.type}
          options={ADMIN_LEDGER_TYPE_FILTERS.map(type => ({
            value: type,
            label: t(type ? ADMIN_LEDGER_TYPE_LABELS[type] : '全部类型'),
          }))}
          onChange={type => list({ type })}
        />
      </div>
      {isBackwards(days) && <FieldError>{t('结束日期不能早于开始日期')}</FieldError>}
    </div>
  )
}

interface UserChipProps {
  readonly user: AdminLedgerPage['filterUser']
  readonly onRemove: () => void
}

function UserChip({ user, onRemove }: UserChipProps) {
  const { t } = useI18n()
  return (
    <button
      type="button"
      className="qc-flows-user"
      aria-label={t('清除用户筛选，回到全部流水')}
      title={t('点击回到全部流水')}
      onClick={onRemove}
    >
      <Funnel size={14} className="qc-icon" />
      <span>
        {user
          ? t('只看：{email} · 当前余额 {balance}', {
              email: user.email,
              balance: formatMoney(user.balanceMicrounits),
            })
          : t('只看指定用户')}
      </span>
      <X size={14} className="qc-icon" />
    </button>
  )
}
