import { ChevronDown } from 'lucide-react'
import type { SelectOption } from './Select'
import './select.css'

interface SelectGroup<T extends string> {
  readonly label: string
  readonly options: readonly SelectOption<T>[]
}

interface GroupedSelectProps<T extends string> {
  readonly label: string
  readonly value: T
  readonly onChange: (value: T) => void
  /** Stand before the groups: such as "all". */
  readonly options: readonly SelectOption<T>[]
  readonly groups: readonly SelectGroup<T>[]
}

/** One of very many, under headings; for toolbars. */
export function GroupedSelect<T extends string>({
  label,
  value,
  onChange,
  options,
  groups,
}: GroupedSelectProps<T>) {
  const all = [...options, ...groups.flatMap(group => group.options)]
  return (
    <span className="qc-toolselect">
      <select
        aria-label={label}
        value={value}
        onChange={event => {
          const picked = all.find(option => option.value === event.target.value)
          if (picked) onChange(picked.value)
        }}
      >
        <Options of={options} />
        {groups.map(group => (
          <optgroup key={group.label} label={group.label}>
            <Options of={group.options} />
          </optgroup>
        ))}
      </select>
      <ChevronDown size={16} className="qc-icon" />
    </span>
  )
}

const Options = ({ of }: { readonly of: readonly SelectOption<string>[] }) =>
  of.map(({ value, label, disabled }) => (
    <option key={value} value={value} disabled={disabled}>
      {label}
    </option>
  ))
