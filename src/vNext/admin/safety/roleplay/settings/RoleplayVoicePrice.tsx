import type { RoleplaySettings } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { translate } from '../../../../core/i18n/translate'
import { BusyButton, Card, ConflictDialog, Field, Form, TextInput } from '../../../../shell/kit/ui'
import { isPriceGuardCode, PriceGuardDialog, usePriceGuard } from '../../../shared/priceGuard'
import { QuietLabel } from '../../../shared/QuietLabel'
import { shortYuan } from '../yuan'
import { checkVoicePrice, ttsCostFloorInfo, VOICE_PRICE_FIELDS, voicePriceForm } from './settingsForms'
import { useSettingsSection } from './useSettingsSection'

interface RoleplayVoicePriceProps {
  readonly settings: RoleplaySettings
  readonly onSaved: () => void
}

export function RoleplayVoicePrice({ settings, onSaved }: RoleplayVoicePriceProps) {
  const { t } = useI18n()
  const guard = usePriceGuard()
  const editor = useSettingsSection({
    name: 'voice',
    settings,
    formOf: voicePriceForm,
    fields: VOICE_PRICE_FIELDS,
    check: checkVoicePrice,
    isBelowCostAllowed: ({ price, confirmed }) => price === confirmed,
    onSaved: () => {
      guard.dismiss()
      onSaved()
    },
    // Any other failure leaves an open question as it is.
    onFail: (error, { price }) => isPriceGuardCode(error.code) && guard.asks(error, () => save(price)),
  })
  const { form, change, busy } = editor
  const save = (confirmed: string) => {
    change({ confirmed })
    editor.save()
  }

  return (
    <Card title={t('点播语音定价')}>
      <Form onSubmit={() => save('')}>
        <Field
          className="qc-admin-field"
          label={<QuietLabel text={t(VOICE_PRICE_FIELDS.price.label)} />}
          hint={costNote(settings)}
        >
          <div className="qc-admin-add">
            <TextInput
              small
              inputMode="decimal"
              autoComplete="off"
              value={form.price}
              onChange={price => change({ price })}
            />
            <BusyButton type="submit" variant="primary" small busy={busy}>
              {t('保存')}
            </BusyButton>
          </div>
        </Field>
      </Form>
      <ConflictDialog conflict={editor.conflict} />
      <PriceGuardDialog
        guard={guard}
        title={t('售价低于保护价，仍要保存？')}
        confirmText="仍要保存"
        busy={busy}
      />
    </Card>
  )
}

function costNote(settings: RoleplaySettings): string {
  const info = ttsCostFloorInfo(settings)
  const key = translate(
    settings.ttsConfigured ? '已配置' : '未配置（当前走演示音，部署时在服务器 .env 填 ROLEPLAY_TTS_API_KEY）',
  )
  switch (info.kind) {
    case 'unknown':
      return (
        translate(
          '成本未登记（去模型页编辑配音档，填「成本（元/千字，选填）」一格后，这里会显示保护价，低于保护价的售价会被拦下）。服务端密钥：',
        ) + key
      )
    case 'cost-only':
      return (
        translate(
          '成本 ¥{cost}/千字（取自模型页登记），保护价=成本 × 全局加价倍率，由服务端把关。服务端密钥：',
          { cost: shortYuan(info.cost, 6) },
        ) + key
      )
    case 'cost-floor':
      return (
        translate(
          '成本 ¥{cost}/千字（取自模型页登记），保护价 ¥{floor}/千字（成本 × 全局加价倍率），低于保护价保存要二次确认。服务端密钥：',
          { cost: shortYuan(info.cost, 6), floor: shortYuan(info.floor, 6) },
        ) + key
      )
  }
}
