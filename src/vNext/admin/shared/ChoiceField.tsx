import { useId } from 'react'
import { Choice } from '../../shell/kit/ui'
import './choiceField.css'
import { QuietLabel } from './QuietLabel'

interface ChoiceFieldProps<T extends string> {
  /** Shown as it is, like the hint and the labels of the options. */
  readonly label: string
  readonly options: readonly { readonly value: T; readonly label: string; readonly disabled?: boolean }[]
  readonly value: T
  readonly onChange: (value: T) => void
  readonly hint?: string
}

/** One of a few words, in a form of the console. */
export function ChoiceField<T extends string>({
  label,
  options,
  value,
  onChange,
  hint,
}: ChoiceFieldProps<T>) {
  const labelId = useId()
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would draw another group
    <div className="qc-admin-field" role="group" aria-labelledby={labelId}>
      <span id={labelId} className="qc-label qc-choicefield-label">
        <QuietLabel text={label} />
      </span>
      <div className="qc-admin-choices">
        {options.map(option => (
          <Choice
            key={option.value}
            active={option.value === value}
            disabled={option.disabled}
            onClick={() => onChange(option.value)}
          >
            {option.label}
          </Choice>
        ))}
      </div>
      {hint && <p className="qc-hint">{hint}</p>}
    </div>
  )
}
