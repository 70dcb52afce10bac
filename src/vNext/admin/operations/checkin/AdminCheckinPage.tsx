import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatGroupedNumber } from '../../../shell/kit/format'
import { Card, Skeleton } from '../../../shell/kit/ui'
import { AdminLoaded, AdminPage } from '../../frame/AdminPage'
import './checkin.css'
import { CheckinPolicyForm } from './CheckinPolicyForm'
import { microToYuanText } from './checkinForm'
import { useCheckinPolicy } from './useCheckinPolicy'

/** What the daily check-in gives, and what it has given. */
export function AdminCheckinPage() {
  const { t } = useI18n()
  const policy = useCheckinPolicy()
  return (
    <AdminPage title={t('每日签到')}>
      <AdminLoaded
        state={policy.read}
        skeleton={<Skeleton height={220} radius={16} />}
        staleText={t('配置与统计刷新失败，显示的是上次读取结果；已保存的修改仍然生效')}
      >
        {read => {
          const { todayCount, monthSpentMicrounits } = policy.editing?.server ?? read
          return (
            <div className="qc-checkin-admin">
              <Card title={t('今日与本月')}>
                <p>{t('今日已签：{n} 人', { n: formatGroupedNumber(todayCount) })}</p>
                <p>{t('本月已发：{y} 元', { y: microToYuanText(monthSpentMicrounits) })}</p>
              </Card>
              {policy.editing && <CheckinPolicyForm policy={policy} editing={policy.editing} />}
            </div>
          )
        }}
      </AdminLoaded>
    </AdminPage>
  )
}
