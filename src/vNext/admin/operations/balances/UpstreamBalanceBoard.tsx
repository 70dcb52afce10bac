import { RefreshCw } from 'lucide-react'
import { useRef, useState } from 'react'
import type { UpstreamBalance } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { serverNow } from '../../../core/serverClock'
import { useUnfinished } from '../../../shell/kit/data/drafts'
import { useNow } from '../../../shell/kit/data/useNow'
import { BusyButton, Button, Card } from '../../../shell/kit/ui'
import { BALANCE_EDITOR, BalanceEditor } from './BalanceEditor'
import { BalanceManager } from './BalanceManager'
import { BalanceRow } from './BalanceRow'
import { BalancesUnread } from './BalancesUnread'
import './balances.css'
import { useUpstreamBalances } from './useUpstreamBalances'

/** The editor lies in place of the list that it was opened from, and gives way to it again. */
type Surface =
  { readonly name: 'manager' } | { readonly name: 'editor'; readonly source: UpstreamBalance | null }

const MANAGER: Surface = { name: 'manager' }

const MINUTE = 60_000

/** What is left at the suppliers of models. For administrators only. */
export function UpstreamBalanceBoard() {
  const { t } = useI18n()
  const [surface, setSurface] = useState<Surface | null>(null)
  const balances = useUpstreamBalances()
  const { sources, refresh, refreshError } = balances
  // A page that stays open for days must notice that its figures have grown old.
  const now = useNow(MINUTE, serverNow)
  const manageButton = useRef<HTMLButtonElement>(null)
  const edit = (source: UpstreamBalance | null) => setSurface({ name: 'editor', source })
  useUnfinished(BALANCE_EDITOR, balances.load.data, ({ id }) => id, edit, true)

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
        onAdd={() => edit(null)}
        onEdit={edit}
        onClose={() => {
          // After an editor the list has opened from nowhere, and would leave the focus there.
          manageButton.current?.focus()
          setSurface(null)
        }}
      />
      {surface?.name === 'editor' && (
        <BalanceEditor source={surface.source} balances={balances} onClose={() => setSurface(MANAGER)} />
      )}
    </Card>
  )
}
