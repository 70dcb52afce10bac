import { useI18n } from '../../core/i18n/LanguageProvider'
import { BusyButton, Field, TextInput } from '../../shell/kit/ui'
import { codeDigits } from './accountRules'
import './emailCode.css'
import type { EmailCode } from './useEmailCode'

interface EmailCodeFieldProps {
  readonly value: string
  readonly onChange: (digits: string) => void
  readonly error: string | undefined
  readonly code: EmailCode
  readonly onRequest: () => void
}

/** The code from the e-mail, with the button that asks for one. */
export function EmailCodeField({ value, onChange, error, code, onRequest }: EmailCodeFieldProps) {
  const { t } = useI18n()
  const isWaiting = code.secondsLeft > 0
  return (
    <Field label={t('邮箱验证码')} error={error ?? code.error} hint={code.hint}>
      <div className="qc-auth-code">
        <TextInput
          value={value}
          onChange={text => {
            code.clearError()
            onChange(codeDigits(text))
          }}
          inputMode="numeric"
          autoComplete="one-time-code"
          placeholder={t('6 位数字')}
        />
        <BusyButton busy={code.isSending} disabled={isWaiting} onClick={onRequest}>
          {isWaiting ? t('{s}s 后重发', { s: code.secondsLeft }) : t('获取验证码')}
        </BusyButton>
      </div>
    </Field>
  )
}
