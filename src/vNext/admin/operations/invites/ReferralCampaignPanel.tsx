import type { ReferralConfig } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../../core/settings'
import { formatCount, MICROUNITS_PER_YUAN } from '../../../shell/kit/format'
import {
  BusyButton,
  Button,
  Card,
  Chip,
  Field,
  FieldError,
  Form,
  LeaveGuard,
  Loaded,
  TextArea,
  TextInput,
} from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'
import { refusalOf } from '../../shared/refusal'
import {
  type CampaignForm,
  isCampaignEdited,
  MAX_SHARE_TEXT_LENGTH,
  microunitsToYuanText,
  parseYuanMicrounits,
} from './campaignForm'
import './campaignPanel.css'
import { renderShareText } from './shareText'
import { useReferralCampaign } from './useReferralCampaign'

const SHARE_PREVIEW_CODE = 'QC-XXXXXX'

/** What an invitation brings both sides, and the words in which users pass it on. */
export function ReferralCampaignPanel() {
  const { t } = useI18n()
  const campaign = useReferralCampaign()
  const { loaded, config, form, edit, error, isSaving, submit } = campaign
  if (refusalOf(loaded)) return null

  return (
    <Card
      className="qc-campaign"
      aria-label={t('邀请活动配置')}
      title={t('邀请活动')}
      extra={config && <CampaignChip config={config} />}
    >
      {config && config.budgetMicrounits > 0 && <BudgetLine config={config} />}
      {(!config || !form) && <Loaded state={loaded}>{() => null}</Loaded>}
      {config && form && (
        <Form onSubmit={submit}>
          <div className="qc-campaign-parts">
            <RewardFields config={config} form={form} edit={edit} />
            <ShareTextFields config={config} form={form} edit={edit} />
          </div>
          {error && <FieldError>{error}</FieldError>}
          <div className="qc-campaign-acts">
            <BusyButton variant="primary" small type="submit" busy={isSaving}>
              {t('保存配置')}
            </BusyButton>
            {form.shareText.trim() && (
              <Button variant="ghost" small disabled={isSaving} onClick={() => edit({ shareText: '' })}>
                {t('恢复默认文案')}
              </Button>
            )}
          </div>
          <LeaveGuard
            held={isCampaignEdited(form, config)}
            isSending={isSaving}
            title={t('放弃未保存的修改？')}
            message={t('现在关掉的话，刚写的内容会丢掉。')}
            confirmText="放弃"
          />
        </Form>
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

interface FieldsProps {
  readonly config: ReferralConfig
  readonly form: CampaignForm
  readonly edit: (change: Partial<CampaignForm>) => void
}

const REWARD_FIELDS = [
  { name: 'bonus', label: '受邀注册赠金（元）', inputMode: 'decimal' },
  { name: 'percent', label: '首充返利比例（%）', inputMode: 'numeric' },
  { name: 'min', label: '返利保底（元）', inputMode: 'decimal' },
  { name: 'max', label: '返利封顶（元，0=关闭返利）', inputMode: 'decimal' },
  {
    name: 'adminCap',
    label: '店主码名额（人，0=店主码不发赠金）',
    accessibleName: '店主码名额',
    inputMode: 'numeric',
    needs: 'adminInviterCap',
  },
  {
    name: 'ipCap',
    label: '同一 IP 24 小时最多发（份）',
    accessibleName: '同一 IP 24 小时发放上限',
    inputMode: 'numeric',
    needs: 'perIpDailyCap',
  },
] as const satisfies readonly {
  name: keyof CampaignForm
  label: string
  accessibleName?: string
  inputMode: string
  /** The setting without which the backend does not know the field. */
  needs?: keyof ReferralConfig
}[]

function RewardFields({ config, form, edit }: FieldsProps) {
  const { t } = useI18n()
  const { perIpDailyCap } = config
  return (
    <div>
      <div className="qc-admin-pair">
        {REWARD_FIELDS.map(({ name, label, inputMode, ...field }) => {
          const isMissing = 'needs' in field && config[field.needs] === undefined
          return (
            <Field key={name} className="qc-admin-field" label={<QuietLabel text={t(label)} />}>
              <TextInput
                small
                inputMode={inputMode}
                {...('accessibleName' in field && { 'aria-label': t(field.accessibleName) })}
                disabled={isMissing}
                placeholder={isMissing ? t('服务器版本未提供') : undefined}
                value={form[name]}
                onChange={text => edit({ [name]: text })}
              />
            </Field>
          )
        })}
      </div>
      <p className="qc-hint">
        {t(
          '同一出口 IP 24 小时内最多发 {n} 份赠金，有无设备指纹都受限：校园网、公司网、手机运营商共享出口时，第 {next} 个真实新用户起会静默不发（只留审计 referral.bonus_skipped）。宣传单/引导页集中拉新前先调高；填 0 = 关闭无指纹通道（没指纹的注册一律不发，有指纹的不再按 IP 限量）。',
          { n: perIpDailyCap ?? '—', next: perIpDailyCap === undefined ? '—' : perIpDailyCap + 1 },
        )}
      </p>
    </div>
  )
}

function ShareTextFields({ config, form, edit }: FieldsProps) {
  const { t } = useI18n()
  const bonusMicrounits = parseYuanMicrounits(form.bonus) ?? 0
  const preview = renderShareText(form.shareText.trim() || config.shareTextDefault, {
    code: SHARE_PREVIEW_CODE,
    link: `${BUILD_SETTINGS.publicHost || location.origin}/`,
    bonus: microunitsToYuanText(bonusMicrounits),
    isBonusOn: config.enabled && bonusMicrounits > 0,
  })
  return (
    <div>
      <Field
        className="qc-admin-field"
        label={<QuietLabel text={t('邀请页复制文案（留空 = 用默认文案）')} />}
        hint={t(
          '占位符：{code}=邀请码、{link}=下载链接、{bonus}=赠金金额（元）；赠金为 0 或活动关闭时，含 {bonus} 的行会整行隐藏',
        )}
      >
        <TextArea
          className="is-sm"
          rows={4}
          maxLength={MAX_SHARE_TEXT_LENGTH}
          placeholder={config.shareTextDefault}
          value={form.shareText}
          onChange={shareText => edit({ shareText })}
        />
      </Field>
      <p className="qc-campaign-label">{t('用户复制到的效果预览')}</p>
      <section className="qc-campaign-preview" aria-label={t('邀请文案预览')}>
        {preview}
      </section>
    </div>
  )
}
