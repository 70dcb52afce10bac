import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Choice } from '../../../shell/kit/ui'

interface ExpiryChoicesProps<Id extends string> {
  readonly choices: readonly { readonly id: Id; readonly label: string }[]
  readonly value: Id
  readonly onChange: (id: Id) => void
  readonly hint?: string
}

export function ExpiryChoices<Id extends string>({ choices, value, onChange, hint }: ExpiryChoicesProps<Id>) {
  const { t } = useI18n()
  return (
    <div className="qc-field">
      <span className="qc-label">{t('有效期')}</span>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be a row of choices */}
      <div className="qc-choices" role="group" aria-label={t('有效期')}>
        {choices.map(({ id, label }) => (
          <Choice key={id} active={id === value} onClick={() => onChange(id)}>
            {t(label)}
          </Choice>
        ))}
      </div>
      {hint && <p className="qc-hint">{hint}</p>}
    </div>
  )
}
