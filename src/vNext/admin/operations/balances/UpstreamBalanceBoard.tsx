import { RefreshCw } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton, Button, Card } from '../../../shell/kit/ui'
import { BalanceEditor } from './BalanceEditor'
import { BalanceManager } from './BalanceManager'
import { BalanceRow } from './BalanceRow'
import { BalancesUnread } from './BalancesUnread'
import './balances.css'
import { balanceFormOf, EMPTY_UPSTREAM_BALANCE_FORM, type UpstreamBalanceForm } from './balanceForm'
import { useUpstreamBalances } from './useUpstreamBalances'

/** The editor lies in place of the list that it was opened from, and gives way to it again. */
type Surface = { readonly name: 'manager' } | { readonly name: 'editor'; readonly form: UpstreamBalanceForm }

const MANAGER: Surface = { name: 'manager' }

/** What is left at the suppliers of models. For administrators only. */
export function UpstreamBalanceBoard() {
  const { t } = useI18n()
  const [surface, setSurface] = useState<Surface | null>(null)
  const balances = useUpstreamBalances({ onSaved: () => setSurface(MANAGER) })
  const { sources, refresh, refreshError } = balances
  const now = useMinute()
  const manageButton = useRef<HTMLButtonElement>(null)
  const edit = (form: UpstreamBalanceForm) => setSurface({ name: 'editor', form })

  return (
    <Card
      flush
      className="qc-upstream"
      aria-label={t('上游余额')}
      title={t('上游余额')}
      extra={
        <>
          <BusyButton
            variant="ghost"
            small
            busy={refresh.busy}
            busyText={t('刷新')}
            onClick={() => refresh.run()}
          >
            <RefreshCw size={14} className="qc-icon" />
            {t('刷新')}
          </BusyButton>
          <Button ref={manageButton} variant="ghost" small onClick={() => setSurface(MANAGER)}>
            {t('管理')}
          </Button>
        </>
      }
    >
      {refreshError && (
        <p className="qc-upstream-fault" role="alert">
          {t('刷新失败，以下为旧值：{reason}', { reason: refreshError.message })}
        </p>
      )}
      {!sources && <BalancesUnread load={balances.load} />}
      {sources?.length === 0 && (
        <p className="qc-upstream-none">
          {t(
            '还没有登记上游账户。点「管理」添加：DeepSeek/Moonshot 官方与 New API 系中转站可自动拉取，其余手填。',
          )}
        </p>
      )}
      {sources && sources.length > 0 && (
        <ul>
          {sources.map(source => (
            <BalanceRow key={source.id} source={source} now={now} isUnconfirmed={refreshError !== null} />
          ))}
        </ul>
      )}
      <p className="qc-admin-note">
        {t('账号余额、密钥限额与手填记录分别显示。站内单位不是美元；人民币仅按填写的充值价折算。')}
      </p>
      <BalanceManager
        open={surface?.name === 'manager'}
        balances={balances}
        onAdd={() => edit(EMPTY_UPSTREAM_BALANCE_FORM)}
        onEdit={source => edit(balanceFormOf(source))}
        onClose={() => {
          // After an editor the list has opened from nowhere, and would leave the focus there.
          manageButton.current?.focus()
          setSurface(null)
        }}
      />
      {surface?.name === 'editor' && (
        <BalanceEditor initial={surface.form} balances={balances} onClose={() => setSurface(MANAGER)} />
      )}
    </Card>
  )
}

/** A page that stays open for days must notice that its figures have grown old. */
function useMinute(): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 60_000)
    return () => clearInterval(timer)
  }, [])
  return now
}
