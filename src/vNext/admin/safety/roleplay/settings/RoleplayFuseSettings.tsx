import type { RoleplaySettings } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useLocalChanges } from '../../../../shell/kit/data/useLocalChanges'
import { BusyButton, Card, Field, Form, Switch, TextInput, useToast } from '../../../../shell/kit/ui'
import { QuietLabel } from '../../../shared/QuietLabel'
import { fuseForm, fusePatch } from './settingsForms'
import { useSaveSettings } from './useSaveSettings'
import { useSettingsForm } from './useSettingsForm'

interface RoleplayFuseSettingsProps {
  readonly settings: RoleplaySettings
  readonly onSaved: () => void
}

/** When conversations and cards are stopped by themselves. */
export function RoleplayFuseSettings({ settings, onSaved }: RoleplayFuseSettingsProps) {
  const { t } = useI18n()
  const toast = useToast()
  const [form, change] = useSettingsForm(settings, fuseForm)
  const [{ fuseEnabled: isOn = true } = settings, changeFuse] = useLocalChanges(settings)
  const save = useSaveSettings({ onSaved })
  const turn = useSaveSettings({
    onSaved(answer) {
      changeFuse(() => answer)
      onSaved()
    },
    saidOf: ({ fuseEnabled }) => (fuseEnabled ? '已开启' : '已关闭'),
  })
  const submit = () => {
    const patch = fusePatch(form)
    if (patch) save.run(patch)
    else toast(t('阈值超出范围：连击 1-10，会话数 1-20'))
  }

  return (
    <Card title={t('输出侧熔断（二期）：连续越界自动冻结会话；在架卡 24h 多会话被冻自动下架')}>
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch is the control */}
      <label className="qc-rp-fuse">
        {t('熔断开关')}
        <Switch
          label={t('熔断开关')}
          checked={isOn}
          disabled={turn.busy}
          onChange={fuseEnabled => turn.run({ fuseEnabled })}
        />
      </label>
      <Form onSubmit={submit}>
        <div className="qc-admin-pair">
          <Field className="qc-admin-field" label={<QuietLabel text={t('会话冻结阈值（连击 1-10）')} />}>
            <TextInput
              small
              inputMode="numeric"
              autoComplete="off"
              value={form.strikes}
              onChange={strikes => change({ strikes })}
            />
          </Field>
          <Field className="qc-admin-field" label={<QuietLabel text={t('卡下架阈值（24h 会话数 1-20）')} />}>
            <TextInput
              small
              inputMode="numeric"
              autoComplete="off"
              value={form.cards}
              onChange={cards => change({ cards })}
            />
          </Field>
        </div>
        <BusyButton type="submit" variant="primary" small className="qc-rp-save" busy={save.busy}>
          {t('保存')}
        </BusyButton>
      </Form>
      <p className="qc-hint">
        {t(
          '计数只认输出侧 block 档命中：同会话连击达阈冻结（干净回复清零）；冻结与自动下架都记审计与底账，解冻在运营台，重新上架在内容库。',
        )}
      </p>
    </Card>
  )
}
