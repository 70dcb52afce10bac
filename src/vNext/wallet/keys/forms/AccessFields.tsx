import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Field, TextArea, TextInput } from '../../../shell/kit/ui'
import type { KeyForm } from './keyForm'
import type { KeyFormState } from './useKeyForm'

interface AccessFieldProps {
  readonly form: Pick<KeyFormState<KeyForm>, 'values' | 'change' | 'fault'>
}

export function RpmField({ form: { values, change, fault } }: AccessFieldProps) {
  const { t } = useI18n()
  return (
    <Field
      label={t('每分钟请求数上限')}
      error={fault.rpm && t(fault.rpm)}
      hint={!fault.rpm && t('超过后请求会被拒绝并提示稍后重试，默认 60')}
    >
      <TextInput inputMode="numeric" value={values.rpm} onChange={rpm => change({ rpm })} />
    </Field>
  )
}

export function IpAllowListField({ form: { values, change, fault } }: AccessFieldProps) {
  const { t } = useI18n()
  const error =
    fault.ips &&
    (fault.ips.tooMany === undefined
      ? t('这些 IP 无法识别：{list}', { list: fault.ips.invalid.join(t('、')) })
      : t('IP 白名单最多 20 条（当前 {n} 条）', { n: fault.ips.tooMany }))
  return (
    <Field
      label={t('IP 白名单')}
      error={error}
      hint={!error && t('填写后只有这些来源 IP 能用这把 Key 调用；留空不限来源')}
    >
      <TextArea
        rows={2}
        autoCapitalize="none"
        spellCheck={false}
        placeholder={t('例如 203.0.113.7；支持 CIDR（如 10.0.0.0/8），逗号或换行分隔；留空不限')}
        value={values.ips}
        onChange={ips => change({ ips })}
      />
    </Field>
  )
}
