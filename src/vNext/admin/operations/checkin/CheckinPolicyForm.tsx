import type { CheckinConfig } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import {
  Banner,
  BusyButton,
  Card,
  Field,
  FieldError,
  Form,
  LeaveGuard,
  SwitchRow,
  TextInput,
} from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'
import {
  CHECKIN_FIELD_NAMES,
  CHECKIN_FIELDS,
  type CheckinField,
  checkinConfigToForm,
  isCheckinFormEdited,
} from './checkinForm'
import type { CheckinPolicyState } from './useCheckinPolicy'

interface CheckinPolicyFormProps {
  readonly policy: CheckinPolicyState
  readonly editing: NonNullable<CheckinPolicyState['editing']>
}

export function CheckinPolicyForm({ policy, editing }: CheckinPolicyFormProps) {
  const { t } = useI18n()
  const { read, conflict, fault, isBusy, isSaving } = policy
  const { form, server, isRebased } = editing

  const input = (field: CheckinField) => {
    const { label, hint, inputMode } = CHECKIN_FIELDS[field]
    return (
      <Field className="qc-admin-field" label={<QuietLabel text={t(label)} />} hint={t(hint)}>
        <TextInput
          small
          inputMode={inputMode}
          autoComplete="off"
          value={form[field]}
          invalid={fault?.field === field}
          onChange={text => policy.type(field, text)}
        />
      </Field>
    )
  }

  return (
    <Card title={t('签到策略')}>
      <Form onSubmit={policy.save}>
        <fieldset disabled={isBusy} className="qc-checkin-fields">
          <SwitchRow
            label={t('开放签到')}
            note={t('关掉后用户端角标消失，点签到提示「暂未开放」')}
            checked={form.enabled}
            onChange={policy.setEnabled}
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
              <button type="button" className="is-action" disabled={isBusy} onClick={read.reload}>
                {t('读取最新配置并保留修改')}
              </button>
            }
          >
            {t(conflict)}
          </Banner>
        )}
        {isRebased && (
          <Banner>
            {t('已读取最新配置，请核对保留的修改后再保存')}
            <ServerPolicy server={server} />
          </Banner>
        )}
        {fault && fault.text !== (conflict && t(conflict)) && <FieldError>{fault.text}</FieldError>}
        <BusyButton
          type="submit"
          variant="primary"
          small
          className="qc-checkin-save"
          busy={isSaving}
          disabled={isBusy || conflict !== null}
        >
          {t('保存')}
        </BusyButton>
      </Form>
      <LeaveGuard
        held={isCheckinFormEdited(form, server)}
        isSending={isSaving}
        title={t('放弃未保存的修改？')}
        message={t('现在关掉的话，刚写的内容会丢掉。')}
        confirmText="放弃"
      />
    </Card>
  )
}

/** What the backend holds now, beside what was typed. */
function ServerPolicy({ server }: { readonly server: CheckinConfig }) {
  const { t } = useI18n()
  const texts = checkinConfigToForm(server)
  const values = CHECKIN_FIELD_NAMES.map(field => `${t(CHECKIN_FIELDS[field].label)}: ${texts[field]}`)
  const enabled = `${t('开放签到')}: ${t(server.enabled ? '已开启' : '已关闭')}`
  return <p className="qc-checkin-server">{[t('服务器当前配置'), enabled, ...values].join(' · ')}</p>
}
