import { CircleAlert, Eye, EyeOff } from 'lucide-react'
import { type ComponentProps, createContext, type ReactNode, useContext, useId, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { IconButton } from './buttons'
import { classes } from './classes'
import './fields.css'

interface FieldLink {
  readonly id?: string
  readonly 'aria-describedby'?: string | undefined
  readonly 'aria-invalid'?: true | undefined
}

const FieldContext = createContext<FieldLink>({})

/** What ties a control to the Field around it; the inputs of this file take it by themselves. */
export const useField = (): FieldLink => useContext(FieldContext)

interface FieldProps {
  readonly label: ReactNode
  readonly hint?: ReactNode
  readonly error?: string | null | undefined
  /** How much is written, and the most there may be: `[length, max]`. */
  readonly count?: readonly [length: number, max: number]
  readonly children: ReactNode
  readonly className?: string
}

/** A control under its label, with the fault and the hint below. */
export function Field({ label, hint, error, count, children, className }: FieldProps) {
  const id = useId()
  const hintId = `${id}hint`
  const errorId = `${id}error`
  const link = {
    id,
    'aria-describedby': classes(error && errorId, hint ? hintId : false) || undefined,
    'aria-invalid': error ? true : undefined,
  } as const
  return (
    <div className={classes('qc-field', className)}>
      <label htmlFor={id}>{label}</label>
      {count && (
        <span
          className={classes(
            'qc-field-count',
            count[0] === count[1] && 'is-full',
            count[0] > count[1] && 'is-over',
          )}
          aria-hidden="true"
        >
          {count[0]}/{count[1]}
        </span>
      )}
      <FieldContext value={link}>{children}</FieldContext>
      {error && <FieldError id={errorId}>{error}</FieldError>}
      {hint && (
        <p id={hintId} className="qc-hint">
          {hint}
        </p>
      )}
    </div>
  )
}

export function FieldError({ id, children }: { id?: string; children: ReactNode }) {
  return (
    <p id={id} className="qc-error" role="alert">
      <CircleAlert size={14} className="qc-icon" />
      {children}
    </p>
  )
}

type InputAttributes = Omit<ComponentProps<'input'>, 'onChange' | 'value' | 'type' | 'size'>

export interface TextInputProps extends InputAttributes {
  readonly value: string
  readonly onChange: (value: string) => void
  readonly type?: 'text' | 'email' | 'search' | 'tel' | 'url' | 'number'
  readonly invalid?: boolean
  readonly small?: boolean
}

export function TextInput({ onChange, type = 'text', invalid, small, className, ...rest }: TextInputProps) {
  return (
    <input
      {...useField()}
      {...(invalid && { 'aria-invalid': true })}
      {...rest}
      type={type}
      className={classes('qc-input', small && 'is-sm', className)}
      onChange={event => onChange(event.target.value)}
    />
  )
}

export interface PasswordInputProps extends InputAttributes {
  readonly value: string
  readonly onChange: (value: string) => void
  readonly invalid?: boolean
  readonly ariaLabel?: string
}

export function PasswordInput({ onChange, invalid, ariaLabel, className, ...rest }: PasswordInputProps) {
  const { t } = useI18n()
  const [isVisible, setIsVisible] = useState(false)
  return (
    <div className="qc-inputbox">
      <input
        {...useField()}
        {...(invalid && { 'aria-invalid': true })}
        {...(ariaLabel && { 'aria-label': ariaLabel })}
        autoCapitalize="none"
        spellCheck={false}
        {...rest}
        type={isVisible ? 'text' : 'password'}
        className={classes('qc-input', className)}
        onChange={event => onChange(event.target.value)}
      />
      <IconButton
        label={t(isVisible ? '隐藏密码' : '显示密码')}
        aria-pressed={isVisible}
        disabled={rest.disabled}
        onClick={() => setIsVisible(!isVisible)}
      >
        {isVisible ? <EyeOff size={18} className="qc-icon" /> : <Eye size={18} className="qc-icon" />}
      </IconButton>
    </div>
  )
}

interface TextAreaProps extends Omit<ComponentProps<'textarea'>, 'onChange' | 'value'> {
  readonly value: string
  readonly onChange: (value: string) => void
  readonly invalid?: boolean
}

export function TextArea({ onChange, invalid, className, ...rest }: TextAreaProps) {
  return (
    <textarea
      {...useField()}
      {...(invalid && { 'aria-invalid': true })}
      rows={3}
      {...rest}
      className={classes('qc-input', className)}
      onChange={event => onChange(event.target.value)}
    />
  )
}

interface CheckboxProps extends InputAttributes {
  readonly checked: boolean
  readonly onChange: (checked: boolean) => void
  readonly children: ReactNode
}

export function Checkbox({ onChange, children, className, ...rest }: CheckboxProps) {
  return (
    <label className={classes('qc-check', className)}>
      <input {...rest} type="checkbox" onChange={event => onChange(event.target.checked)} />
      {children}
    </label>
  )
}

interface SwitchProps extends InputAttributes {
  readonly checked: boolean
  readonly onChange: (checked: boolean) => void
  /** Without it, the label around the switch names it. */
  readonly label?: string
  readonly small?: boolean
}

export function Switch({ onChange, label, small, className, ...rest }: SwitchProps) {
  return (
    <input
      {...rest}
      type="checkbox"
      role="switch"
      aria-checked={rest.checked}
      aria-label={label}
      className={classes('qc-switch', small && 'is-sm', className)}
      onChange={event => onChange(event.target.checked)}
    />
  )
}
