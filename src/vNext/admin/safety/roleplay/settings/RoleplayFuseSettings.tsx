import type { RoleplaySettings } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useLocalChanges } from '../../../../shell/kit/data/useLocalChanges'
import {
  BusyButton,
  Card,
  ConflictDialog,
  Field,
  Form,
  Switch,
  TextInput,
  useToast,
} from '../../../../shell/kit/ui'
import { QuietLabel } from '../../../shared/QuietLabel'
import { checkFuse, FUSE_FIELDS, fuseForm } from './settingsForms'
import { useSettingsSection } from './useSettingsSection'

interface RoleplayFuseSettingsProps {
  readonly settings: RoleplaySettings
  readonly onSaved: () => void
}

/** When conversations and cards are stopped by themselves. */
export function RoleplayFuseSettings({ settings, onSaved }: RoleplayFuseSettingsProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const editor = useSettingsSection({
    name: 'fuse',
    settings,
    formOf: fuseForm,
    fields: FUSE_FIELDS,
    check: checkFuse,
    onSaved,
  })
  const { form, change } = editor
  const [{ fuseEnabled: isOn = true } = settings, changeFuse] = useLocalChanges(settings)
  const turn = useAction({
    send: (fuseEnabled: boolean) => admin.updateRoleplaySettings({ fuseEnabled }),
    onDone: (answer, isOn) => {
      changeFuse(() => answer)
      toast(t(isOn ? '已开启' : '已关闭'))
      onSaved()
    },
  })

  return (
    <Card title={t('输出侧熔断（二期）：连续越界自动冻结会话；在架卡 24h 多会话被冻自动下架')}>
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch is the control */}
      <label className="qc-rp-fuse">
        {t('熔断开关')}
        <Switch label={t('熔断开关')} checked={isOn} disabled={turn.busy} onChange={turn.run} />
      </label>
      <Form onSubmit={editor.save}>
        <div className="qc-admin-pair">
          <Field className="qc-admin-field" label={<QuietLabel text={t(FUSE_FIELDS.strikes.label)} />}>
            <TextInput
              small
              inputMode="numeric"
              autoComplete="off"
              value={form.strikes}
              onChange={strikes => change({ strikes })}
            />
          </Field>
          <Field className="qc-admin-field" label={<QuietLabel text={t(FUSE_FIELDS.cards.label)} />}>
            <TextInput
              small
              inputMode="numeric"
              autoComplete="off"
              value={form.cards}
              onChange={cards => change({ cards })}
            />
          </Field>
        </div>
        <BusyButton type="submit" variant="primary" small className="qc-rp-save" busy={editor.busy}>
          {t('保存')}
        </BusyButton>
      </Form>
      <ConflictDialog conflict={editor.conflict} />
      <p className="qc-hint">
        {t(
          '计数只认输出侧 block 档命中：同会话连击达阈冻结（干净回复清零）；冻结与自动下架都记审计与底账，解冻在运营台，重新上架在内容库。',
        )}
      </p>
    </Card>
  )
}
