import { Search, X } from 'lucide-react'
import { type KeyboardEvent, useRef } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { IconButton } from './buttons'
import { isComposing } from './composing'
import { TextInput, type TextInputProps } from './fields'

interface SearchInputProps extends Omit<TextInputProps, 'type' | 'onKeyDown' | 'onPointerDown' | 'onClick'> {
  /** Its name; also the placeholder, where none is given. */
  readonly label: string
  /** On Enter, and with an empty text when the field is cleared. Without it the search follows the typing. */
  readonly onSearch?: (text: string) => void
}

/** Whoever searches again finds the old words selected, and writes over them. */
export function SearchInput({ label, value, onChange, onSearch, small = true, ...rest }: SearchInputProps) {
  const { t } = useI18n()
  const input = useRef<HTMLInputElement>(null)
  const wasElsewhere = useRef(false)

  const clear = () => {
    onChange('')
    onSearch?.('')
    input.current?.focus()
  }
  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key !== 'Enter' || isComposing(event)) return
    event.preventDefault()
    onSearch?.(value)
    event.currentTarget.select()
  }

  return (
    <div className="qc-inputbox" data-hint={rest.placeholder ?? label}>
      <Search size={16} className="qc-icon" />
      <TextInput
        ref={input}
        placeholder={label}
        enterKeyHint="search"
        {...rest}
        small={small}
        aria-label={label}
        value={value}
        onChange={onChange}
        onKeyDown={onKeyDown}
        onPointerDown={({ currentTarget }) => {
          wasElsewhere.current = document.activeElement !== currentTarget
        }}
        // The next press sets the cursor, as ever.
        onClick={({ currentTarget: field }) => {
          if (wasElsewhere.current && field.selectionStart === field.selectionEnd) field.select()
        }}
      />
      {value !== '' && (
        <IconButton small label={t('清空')} onClick={clear}>
          <X size={15} className="qc-icon" />
        </IconButton>
      )}
    </div>
  )
}
