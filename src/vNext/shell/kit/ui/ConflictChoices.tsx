import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { Contradiction } from '../data/useEditor'
import { excerptAround } from './conflictExcerpt'
import { Picks } from './Picks'
import './conflictChoices.css'

export type Side = 'mine' | 'theirs'
export type SideChoices = ReadonlyMap<string, Side>

interface ConflictChoicesProps {
  readonly contradictions: readonly Contradiction[]
  /** By the name of the field. */
  readonly choices: SideChoices
  readonly onChange: (choices: SideChoices) => void
  /** In the order in which they stand, with their text keys. */
  readonly sides: readonly (readonly [side: Side, label: string])[]
  /** A text key. */
  readonly empty: string
}

/** Where two have written different things, one of both for each field. */
export function ConflictChoices({ contradictions, choices, onChange, sides, empty }: ConflictChoicesProps) {
  const { t } = useI18n()
  return contradictions.map(({ name, label, ...values }) => (
    <div key={name} className="qc-conflict">
      <h3>{t(label)}</h3>
      <Picks<Side>
        label={t(label)}
        value={choices.get(name) ?? null}
        onChange={side => onChange(new Map(choices).set(name, side))}
        options={sides.map(([side, label]) => ({
          value: side,
          label: t(label),
          hint: excerptAround(values[side], values[side === 'mine' ? 'theirs' : 'mine']) || t(empty),
        }))}
      />
    </div>
  ))
}

/** The fields in which their values were chosen. */
export const givenAway = (choices: SideChoices): ReadonlySet<string> =>
  new Set([...choices].filter(([, side]) => side === 'theirs').map(([name]) => name))
