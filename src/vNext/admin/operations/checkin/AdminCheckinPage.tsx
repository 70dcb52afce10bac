import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'
import { useNow } from '../../../shell/kit/data/useNow'
import { formatGroupedNumber, startOfToday } from '../../../shell/kit/format'
import { Card, Skeleton } from '../../../shell/kit/ui'
import { AdminLoaded, AdminPage } from '../../frame/AdminPage'
import './checkin.css'
import { CheckinPolicyForm } from './CheckinPolicyForm'
import { microToYuanText } from './checkinForm'

/** What the daily check-in gives, and what it has given. */
export function AdminCheckinPage() {
  const { t } = useI18n()
  const { admin } = useApi()
  const today = useNow(60_000, startOfToday)
  const read = useAsyncResource(() => admin.checkinConfig(), [admin, today], { keepDataOnError: true })
  const [config, changeConfig] = useLocalChanges(read.data)
  return (
    <AdminPage title={t('每日签到')}>
      <AdminLoaded
        state={read}
        skeleton={<Skeleton height={220} radius={16} />}
        staleText={t('配置与统计刷新失败，显示的是上次读取结果；已保存的修改仍然生效')}
      >
        {() =>
          config && (
            <div className="qc-checkin-admin">
              <Card title={t('今日与本月')}>
                <p>{t('今日已签：{n} 人', { n: formatGroupedNumber(config.todayCount) })}</p>
                <p>{t('本月已发：{y} 元', { y: microToYuanText(config.monthSpentMicrounits) })}</p>
              </Card>
              <CheckinPolicyForm
                config={config}
                isReading={read.status === 'loading'}
                onReadAgain={read.reload}
                onSaved={saved => {
                  changeConfig(() => saved)
                  read.reload()
                }}
              />
            </div>
          )
        }
      </AdminLoaded>
    </AdminPage>
  )
}
