import { Check } from 'lucide-react'
import type { CheckinStatus } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'

export function CheckinWeek({ status: { today, week } }: { status: CheckinStatus }) {
  const { t } = useI18n()
  return (
    <ol className="qc-week" aria-label={t('近 7 天')}>
      {week.map(({ day, checked }) => (
        <li
          key={day}
          className={classes('qc-day', checked && 'is-on', day === today && 'is-today')}
          aria-label={checked ? `${day} ✓` : day}
        >
          <i>{checked && <Check size={15} className="qc-icon" />}</i>
          {day === today ? t('今天') : day.slice('YYYY-'.length).replace('-', '/')}
        </li>
      ))}
    </ol>
  )
}
