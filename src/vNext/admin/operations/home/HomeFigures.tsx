import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useKept } from '../../../shell/kit/data/useKept'
import { Kpi } from '../../../shell/kit/ui'
import { ActiveModelsDialog } from './details/ActiveModelsDialog'
import { ActiveUsersDialog } from './details/ActiveUsersDialog'
import { ErrorsDialog } from './details/ErrorsDialog'
import { type HomeDetail, keyFigures } from './keyFigures'
import type { AdminHome } from './loadAdminHome'

const isDetail = (stored: unknown) => ['users', 'models', 'errors', null].includes(stored as HomeDetail)

export function HomeFigures({ home }: { readonly home: AdminHome }) {
  const { t } = useI18n()
  const [detail, setDetail] = useKept<HomeDetail | null>('detail', null, isDetail)
  const close = () => setDetail(null)
  return (
    <>
      <section className="qc-home-figures" aria-label={t('近 24 小时关键指标')}>
        {keyFigures(home).map(({ label, value, sub, isDanger, detail }) => (
          <Kpi
            key={label}
            label={label}
            value={value}
            sub={sub}
            tone={isDanger ? 'danger' : undefined}
            onClick={detail && (() => setDetail(detail))}
          />
        ))}
      </section>
      <ActiveUsersDialog open={detail === 'users'} onClose={close} />
      <ActiveModelsDialog open={detail === 'models'} onClose={close} />
      <ErrorsDialog open={detail === 'errors'} onClose={close} />
    </>
  )
}
