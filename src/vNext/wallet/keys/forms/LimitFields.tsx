import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Field, FieldError, TextInput } from '../../../shell/kit/ui'
import type { KeyForm } from './keyForm'
import type { KeyFormState } from './useKeyForm'

interface LimitFieldsProps {
  readonly form: Pick<KeyFormState<KeyForm>, 'values' | 'change' | 'fault'>
  readonly hint: string
}

export function LimitFields({ form, hint }: LimitFieldsProps) {
  const { t } = useI18n()
  const { values, change, fault } = form
  const isUnlimited = values.dailyLimit.trim() === '' && values.totalLimit.trim() === ''
  const look = { inputMode: 'decimal', placeholder: t('留空不限'), invalid: Boolean(fault.limits) } as const
  return (
    <div className="qc-form-pair">
      <Field label={t('日限额（元）')}>
        <TextInput {...look} value={values.dailyLimit} onChange={dailyLimit => change({ dailyLimit })} />
      </Field>
      <Field label={t('总限额（元）')}>
        <TextInput {...look} value={values.totalLimit} onChange={totalLimit => change({ totalLimit })} />
      </Field>
      {fault.limits && <FieldError>{t(fault.limits)}</FieldError>}
      {!fault.limits && isUnlimited && (
        <FieldError>{t('不设任何限额：这把 Key 一旦泄漏，可以花光钱包全部余额')}</FieldError>
      )}
      {!fault.limits && !isUnlimited && <p className="qc-hint">{hint}</p>}
    </div>
  )
}
