import { RefreshCw } from 'lucide-react'
import { useState } from 'react'
import type { LeaderboardRefresh } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { formatCount, formatDateTime } from '../../../shell/kit/format'
import { Button, Card, Spinner, useToast } from '../../../shell/kit/ui'

/** The ranking refreshes itself; here one sees at once whether it can. */
export function LeaderboardCard() {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const [refreshed, setRefreshed] = useState<LeaderboardRefresh | null>(null)
  const refresh = useAction({
    send: () => admin.refreshLeaderboard(),
    onDone: result => {
      setRefreshed(result)
      toast(t('已刷新，共 {n} 款模型', { n: formatCount(result.models) }))
    },
    isRepeatable: true,
  })
  return (
    <Card
      className="qc-home-ranking"
      title={t('AI 模型排行榜')}
      extra={
        <Button variant="ghost" small disabled={refresh.busy} onClick={() => refresh.run()}>
          {refresh.busy ? <Spinner size={14} /> : <RefreshCw size={14} className="qc-icon" />}
          {t('立即刷新')}
        </Button>
      }
    >
      <p>
        {t(
          '用户端「排行榜」页数据来自第三方 Artificial Analysis，配置 AA_API_KEY 后每 20 小时自动更新一次；改好密钥后点这里立即验证是否生效。',
        )}
      </p>
      {refreshed && (
        <p role="status">
          {t('已刷新 {n} 款模型 · {time}', {
            n: formatCount(refreshed.models),
            time: formatDateTime(refreshed.fetchedAt),
          })}
        </p>
      )}
    </Card>
  )
}
