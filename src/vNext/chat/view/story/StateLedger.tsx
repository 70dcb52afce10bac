import type { StateboardValue } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import {
  formatMeterDelta,
  jsonEqual,
  type ListEntry,
  type ParsedStateBoard,
  type RelationEntry,
  STATE_BOARD_PRESENT_KEY,
  STATE_BOARD_SCENE_KEY,
  type StateBoardChange,
} from '../../../roleplay/stateBoard'
import { classes } from '../../../shell/kit/ui'
import { MeterBar } from './MeterBar'

type Changes = ReadonlyMap<string, StateBoardChange>

interface StateLedgerProps {
  readonly id: string
  readonly board: ParsedStateBoard
  readonly changes: Changes
}

/** All that a story keeps count of, with what the last turn changed. */
export function StateLedger({ id, board, changes }: StateLedgerProps) {
  const { scene, present, meters, relations, lists, texts } = board
  return (
    <div id={id} className="tav-ledger">
      {scene !== null && (
        <p>
          {scene}
          <ChangeBadge change={changes.get(STATE_BOARD_SCENE_KEY)} />
        </p>
      )}
      {present.length > 0 && (
        <TagSection
          title={STATE_BOARD_PRESENT_KEY}
          items={present}
          change={changes.get(STATE_BOARD_PRESENT_KEY)}
        />
      )}
      {meters.length > 0 && (
        <div className="tav-grid">
          {meters.map(({ key, meter }) => {
            const change = changes.get(key)
            return (
              <div key={key} className="tav-meter">
                <span>
                  {key}
                  <ChangeBadge change={change} />
                </span>
                <b>{meter.label}</b>
                <MeterBar meter={meter} delta={change?.kind === 'delta' ? change.delta : undefined} />
              </div>
            )
          })}
        </div>
      )}
      {relations.map(relation => (
        <StateBoardRelationSection
          key={relation.key}
          relation={relation}
          change={changes.get(relation.key)}
        />
      ))}
      {lists.map(({ key, items }: ListEntry) => (
        <TagSection key={key} title={key} items={items} change={changes.get(key)} />
      ))}
      {texts.length > 0 && (
        <dl className="tav-notes">
          {texts.map(({ key, text }) => (
            <div key={key}>
              <dt>
                {key}
                <ChangeBadge change={changes.get(key)} />
              </dt>
              <dd>{valueText(text)}</dd>
            </div>
          ))}
        </dl>
      )}
    </div>
  )
}

function valueText(value: StateboardValue): string {
  if (value === null) return '—'
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

function NewMark() {
  const { t } = useI18n()
  return <i className="tav-new">{t('新')}</i>
}

function Delta({ delta }: { readonly delta: number }) {
  return <i className={classes('tav-delta', delta > 0 ? 'is-up' : 'is-down')}>{formatMeterDelta(delta)}</i>
}

function ChangeBadge({ change }: { readonly change: StateBoardChange | undefined }) {
  if (change?.kind === 'new') return <NewMark />
  if (change?.kind === 'delta') return <Delta delta={change.delta} />
  return change?.kind === 'text' ? <i className="tav-dot" /> : null
}

interface TagSectionProps {
  readonly title: string
  readonly items: readonly StateboardValue[]
  readonly change: StateBoardChange | undefined
}

function TagSection({ title, items, change }: TagSectionProps) {
  const { t } = useI18n()
  const { added, removed } = change?.kind === 'items' ? change : { added: [], removed: [] }
  return (
    <section aria-label={t(title)}>
      <h4>
        {t(title)}
        {change?.kind === 'new' && <NewMark />}
        {removed.length > 0 && <i className="tav-delta is-down">−{removed.length}</i>}
      </h4>
      <div className="tav-tags">
        {items.map((item, index) => (
          <span
            // biome-ignore lint/suspicious/noArrayIndexKey: a list may hold one thing twice
            key={index}
            className={classes(added.some(one => jsonEqual(one, item)) && 'is-new')}
          >
            {valueText(item)}
          </span>
        ))}
      </div>
    </section>
  )
}

interface RelationSectionProps {
  readonly relation: RelationEntry
  readonly change: StateBoardChange | undefined
}

function StateBoardRelationSection({ relation: { key, pairs }, change }: RelationSectionProps) {
  const sub = change?.kind === 'sub' ? change : undefined
  return (
    <section>
      <h4>
        {key}
        {change?.kind === 'new' && <NewMark />}
      </h4>
      <div className="tav-grid">
        {pairs.map(({ name, value, meter }) => {
          const delta = sub?.subs.get(name)
          return (
            <div key={name} className="tav-meter">
              <span>
                {name}
                {sub?.addedNames.includes(name) && <NewMark />}
                {delta !== undefined && <Delta delta={delta} />}
              </span>
              <b>{meter?.label ?? valueText(value)}</b>
              {meter && <MeterBar meter={meter} delta={delta} />}
            </div>
          )
        })}
      </div>
    </section>
  )
}
