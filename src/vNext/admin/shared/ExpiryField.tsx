import { useI18n } from '../../core/i18n/LanguageProvider'
import { DateInput, Field } from '../../shell/kit/ui'
import { tomorrowLocalDate } from './localDate'
import { QuietLabel } from './QuietLabel'

interface Expiry {
  /** "2027-03-14"; empty for none. */
  readonly expiry: string
  /** A day was typed, but not to its end. */
  readonly isExpiryIncomplete: boolean
}

interface ExpiryFieldProps {
  /** A text key. */
  readonly label: string
  readonly value: Expiry
  readonly onChange: (change: Expiry) => void
}

/** The last day on which new codes are worth something. */
export function ExpiryField({ label, value, onChange }: ExpiryFieldProps) {
  const { t } = useI18n()
  return (
    <Field className="qc-admin-field" label={<QuietLabel text={t(label)} />}>
      <DateInput
        small
        min={tomorrowLocalDate()}
        value={value.expiry}
        onChange={(expiry, isExpiryIncomplete) => {
          // The field also reports when nothing has changed.
          const isSame = expiry === value.expiry && isExpiryIncomplete === value.isExpiryIncomplete
          if (!isSame) onChange({ expiry, isExpiryIncomplete })
        }}
      />
    </Field>
  )
}
