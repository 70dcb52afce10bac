import { useState } from 'react'
import type { CheckinConfig } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import {
  Banner,
  BusyButton,
  Card,
  Chip,
  ConflictDialog,
  Field,
  FieldError,
  Form,
  LeaveGuard,
  SwitchRow,
  TextInput,
  useToast,
} from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'
import { useCheckedEditor } from '../../shared/useCheckedEditor'
import {
  CHECKIN_FIELD_NAMES,
  CHECKIN_FIELDS,
  type CheckinField,
  checkCheckinForm,
  checkinConfigToForm,
  POLICY_FIELDS,
} from './checkinForm'
import { isRevisionConflict, REVISION_CONFLICTS, type RevisionConflict, savePolicy } from './savePolicy'

interface CheckinPolicyFormProps {
  readonly config: CheckinConfig
  readonly isReading: boolean
  readonly onReadAgain: () => void
  readonly onSaved: (config: CheckinConfig) => void
}

interface Refusal {
  readonly why: RevisionConflict
  readonly over: CheckinConfig
}

export function CheckinPolicyForm({ config, isReading, onReadAgain, onSaved }: CheckinPolicyFormProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const [refused, setRefused] = useState<Refusal | null>(null)
  // It holds until the configuration has been read again. What was kept over a newer one is to be looked at.
  const conflict = refused?.over === config ? t(REVISION_CONFLICTS[refused.why]) : null
  const isRebased = refused !== null && refused.over.revision !== config.revision

  const editor = useCheckedEditor({
    name: 'checkin-config',
    stored: config,
    idOf: () => 'policy',
    formOf: stored => checkinConfigToForm(stored ?? config),
    fields: POLICY_FIELDS,
    read: () => admin.checkinConfig(),
    check: checkCheckinForm,
    send: (policy, { now }) => savePolicy(admin, policy, now ?? config),
    onSaved(saved) {
      setRefused(null)
      onSaved(saved)
      toast(t('已保存，立即生效'))
    },
    onFail({ code }) {
      if (isRevisionConflict(code)) setRefused({ why: code, over: config })
      return false
    },
  })
  const { form, change, busy, error, faultyField } = editor
  const isBusy = busy || isReading

  const input = (field: CheckinField) => {
    const { label, hint, inputMode } = CHECKIN_FIELDS[field]
    return (
      <Field className="qc-admin-field" label={<QuietLabel text={t(label)} />} hint={t(hint)}>
        <TextInput
          small
          inputMode={inputMode}
          autoComplete="off"
          value={form[field]}
          invalid={faultyField === field}
          onChange={text => change({ [field]: text })}
        />
      </Field>
    )
  }

  return (
    <Card title={t('签到策略')} extra={editor.isChanged && <Chip tone="neutral">{t('有未保存的修改')}</Chip>}>
      <Form onSubmit={editor.save}>
        <fieldset disabled={isBusy} className="qc-checkin-fields">
          <SwitchRow
            label={t('开放签到')}
            note={t('关掉后用户端角标消失，点签到提示「暂未开放」')}
            checked={form.enabled}
            onChange={enabled => change({ enabled })}
          />
          <div className="qc-admin-pair">
            {input('daily')}
            {input('multiplier')}
            {input('budget')}
            {input('ipCap')}
          </div>
        </fieldset>
        {conflict && (
          <Banner
            tone="danger"
            action={
              <button
                type="button"
                className="is-action"
                disabled={isBusy}
                onClick={() => {
                  editor.clearError()
                  onReadAgain()
                }}
              >
                {t('读取最新配置并保留修改')}
              </button>
            }
          >
            {conflict}
          </Banner>
        )}
        {isRebased && (
          <Banner>
            {t('已读取最新配置，请核对保留的修改后再保存')}
            <ServerPolicy config={config} />
          </Banner>
        )}
        {error && error.message !== conflict && <FieldError>{error.message}</FieldError>}
        <BusyButton
          type="submit"
          variant="primary"
          small
          className="qc-checkin-save"
          busy={busy}
          disabled={isBusy || conflict !== null}
        >
          {t('保存')}
        </BusyButton>
      </Form>
      <ConflictDialog conflict={editor.conflict} />
      <LeaveGuard held={editor.isChanged} isSending={busy} onLeave={editor.giveUp} />
    </Card>
  )
}

/** What the backend holds now, beside what was typed. */
function ServerPolicy({ config }: { readonly config: CheckinConfig }) {
  const { t } = useI18n()
  const texts = checkinConfigToForm(config)
  const values = CHECKIN_FIELD_NAMES.map(field => `${t(CHECKIN_FIELDS[field].label)}: ${texts[field]}`)
  const enabled = `${t('开放签到')}: ${t(config.enabled ? '已开启' : '已关闭')}`
  return <p className="qc-checkin-server">{[t('服务器当前配置'), enabled, ...values].join(' · ')}</p>
}
