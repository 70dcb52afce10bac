import type { ApiKey } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { Button, Card } from '../../shell/kit/ui'
import '../styles/facts.css'
import { isApiKeyActive } from './keyStates'

interface KeySummaryProps {
  readonly keys: readonly ApiKey[]
  readonly onDisableAll: () => void
}

/** What all keys together do and cost, and the way to stop them at once. */
export function KeySummary({ keys, onDisableAll }: KeySummaryProps) {
  const { t } = useI18n()
  const active = keys.filter(key => isApiKeyActive(key)).length
  const todays = keys.map(key => key.todaySpentMicrounits).filter(amount => amount != null)
  const [figures, unit] = t('{active} / {total} 把', { active, total: keys.length }).split(/\s(?=\D+$)/)
  const sum = (amounts: readonly number[]) => formatMoney(amounts.reduce((total, one) => total + one, 0))
  return (
    <Card aria-label={t('用量总览')}>
      <div className="qc-facts">
        <div>
          {t('启用中')}
          <b>
            {figures} <small>{unit}</small>
          </b>
        </div>
        {todays.length > 0 && (
          <div>
            {t('今日消耗')}
            <b>{sum(todays)}</b>
          </div>
        )}
        <div>
          {t('累计消耗')}
          <b>{sum(keys.map(key => key.spentMicrounits))}</b>
        </div>
        {active >= 2 && (
          <Button small variant="text-danger" onClick={onDisableAll}>
            {t('全部停用')}
          </Button>
        )}
      </div>
    </Card>
  )
}
