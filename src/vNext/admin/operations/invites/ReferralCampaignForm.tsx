import type { ReferralConfig } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../../core/settings'
import type { Editor } from '../../../shell/kit/data/useEditor'
import {
  BusyButton,
  Button,
  Chip,
  ConflictDialog,
  Field,
  FieldError,
  Form,
  LeaveGuard,
  TextArea,
  TextInput,
  useToast,
} from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'
import { useCheckedEditor } from '../../shared/useCheckedEditor'
import {
  CAMPAIGN_FIELDS,
  type CampaignForm,
  campaignFormOf,
  MAX_SHARE_TEXT_LENGTH,
  microunitsToYuanText,
  parseYuanMicrounits,
  readCampaignForm,
} from './campaignForm'
import { renderShareText } from './shareText'

const SHARE_PREVIEW_CODE = 'QC-XXXXXX'

interface ReferralCampaignFormProps {
  readonly config: ReferralConfig
  readonly onSaved: (config: ReferralConfig) => void
}

export function ReferralCampaignForm({ config, onSaved }: ReferralCampaignFormProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const editor = useCheckedEditor({
    name: 'referral-config',
    stored: config,
    idOf: () => 'campaign',
    formOf: stored => campaignFormOf(stored ?? config),
    fields: CAMPAIGN_FIELDS,
    read: () => admin.referralConfig(),
    check: (form, now) => readCampaignForm(form, now ?? config),
    send: (input, { keyFor }) => admin.updateReferralConfig(input, keyFor(input)),
    onSaved(saved) {
      onSaved(saved)
      toast(t('已保存，立即生效'))
    },
  })
  const { form, change, busy, error } = editor
  return (
    <Form onSubmit={editor.save}>
      <div className="qc-campaign-parts">
        <RewardFields config={config} form={form} change={change} />
        <ShareTextFields config={config} form={form} change={change} />
      </div>
      {error && <FieldError>{error.message}</FieldError>}
      <div className="qc-campaign-acts">
        <BusyButton variant="primary" small type="submit" busy={busy}>
          {t('保存配置')}
        </BusyButton>
        {form.shareText.trim() && (
          <Button variant="ghost" small disabled={busy} onClick={() => change({ shareText: '' })}>
            {t('恢复默认文案')}
          </Button>
        )}
        {editor.isChanged && <Chip tone="neutral">{t('有未保存的修改')}</Chip>}
      </div>
      <ConflictDialog conflict={editor.conflict} />
      <LeaveGuard held={editor.isChanged} isSending={busy} onLeave={editor.giveUp} />
    </Form>
  )
}

interface FieldsProps extends Pick<Editor<CampaignForm>, 'form' | 'change'> {
  readonly config: ReferralConfig
}

const REWARD_FIELDS = [
  { name: 'bonus', inputMode: 'decimal' },
  { name: 'percent', inputMode: 'numeric' },
  { name: 'min', inputMode: 'decimal' },
  { name: 'max', inputMode: 'decimal' },
  { name: 'adminCap', accessibleName: '店主码名额', inputMode: 'numeric', needs: 'adminInviterCap' },
  { name: 'ipCap', accessibleName: '同一 IP 24 小时发放上限', inputMode: 'numeric', needs: 'perIpDailyCap' },
] as const satisfies readonly {
  name: keyof CampaignForm
  accessibleName?: string
  inputMode: string
  /** The setting without which the backend does not know the field. */
  needs?: keyof ReferralConfig
}[]

function RewardFields({ config, form, change }: FieldsProps) {
  const { t } = useI18n()
  const { perIpDailyCap } = config
  return (
    <div>
      <div className="qc-admin-pair">
        {REWARD_FIELDS.map(({ name, inputMode, ...field }) => {
          const isMissing = 'needs' in field && config[field.needs] === undefined
          return (
            <Field
              key={name}
              className="qc-admin-field"
              label={<QuietLabel text={t(CAMPAIGN_FIELDS[name].label)} />}
            >
              <TextInput
                small
                inputMode={inputMode}
                {...('accessibleName' in field && { 'aria-label': t(field.accessibleName) })}
                disabled={isMissing}
                placeholder={isMissing ? t('服务器版本未提供') : undefined}
                value={form[name]}
                onChange={text => change({ [name]: text })}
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

function ShareTextFields({ config, form, change }: FieldsProps) {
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
        label={<QuietLabel text={t(CAMPAIGN_FIELDS.shareText.label)} />}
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
          onChange={shareText => change({ shareText })}
        />
      </Field>
      <p className="qc-campaign-label">{t('用户复制到的效果预览')}</p>
      <section className="qc-campaign-preview" aria-label={t('邀请文案预览')}>
        {preview}
      </section>
    </div>
  )
}
