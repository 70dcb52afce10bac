import type { ReferralConfig } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'
import { formatCount, MICROUNITS_PER_YUAN } from '../../../shell/kit/format'
import { Card, Chip, Loaded, Skeleton } from '../../../shell/kit/ui'
import { refusalOf } from '../../shared/refusal'
import './campaignPanel.css'
import { ReferralCampaignForm } from './ReferralCampaignForm'

/** What an invitation brings both sides, and the words in which users pass it on. */
export function ReferralCampaignPanel() {
  const { t } = useI18n()
  const { admin } = useApi()
  const loaded = useAsyncResource(() => admin.referralConfig(), [admin])
  const [config, changeConfig] = useLocalChanges(loaded.data)
  if (refusalOf(loaded)) return null

  return (
    <Card
      className="qc-campaign"
      aria-label={t('邀请活动配置')}
      title={t('邀请活动')}
      extra={config && <CampaignChip config={config} />}
    >
      {config && config.budgetMicrounits > 0 && <BudgetLine config={config} />}
      {config ? (
        <ReferralCampaignForm config={config} onSaved={saved => changeConfig(() => saved)} />
      ) : (
        <Loaded state={loaded} skeleton={<Skeleton height={410} narrowHeight={950} radius={12} />}>
          {() => null}
        </Loaded>
      )}
      <p className="qc-campaign-note">
        {t(
          '金额与文案保存后立即生效：网页版邀请页即时跟随；App 端旧版本仍显示安装包里写死的文案与金额，用户升级后才会跟上。改赠金/返利前建议先想好老版本用户看到的数字会短暂不一致。预算与每人计奖上限属服务器配置，此处只读；店主码名额与同 IP 发放上限保存即生效。',
        )}
      </p>
    </Card>
  )
}

function CampaignChip({ config: { budgetMicrounits, enabled } }: { readonly config: ReferralConfig }) {
  const { t } = useI18n()
  if (budgetMicrounits <= 0) return <Chip tone="warn">{t('活动未开启（服务器未配预算）')}</Chip>
  return enabled ? <Chip>{t('活动进行中')}</Chip> : <Chip tone="warn">{t('预算已送完')}</Chip>
}

const yuan = (microunits: number) => formatCount(microunits / MICROUNITS_PER_YUAN)

function BudgetLine({ config }: { readonly config: ReferralConfig }) {
  const { t } = useI18n()
  return (
    <p className="qc-campaign-budget">
      {t(
        '预算 {budget} 元 · 已发 {spent} 元 · 剩余 {remaining} 元 ｜ 注册赠金 {signup} 笔 · 首充返利 {rebate} 笔 ｜ 每人计奖上限 {cap} 人',
        {
          budget: yuan(config.budgetMicrounits),
          spent: yuan(config.spentMicrounits),
          remaining: yuan(config.remainingMicrounits),
          signup: config.signupGrantCount,
          rebate: config.rebateGrantCount,
          cap: config.perInviterCap,
        },
      )}
    </p>
  )
}
