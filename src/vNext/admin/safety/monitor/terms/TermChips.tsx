import { type MouseEvent, memo } from 'react'
import type { BlocklistEntry } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useGrowingCount } from '../useGrowingCount'
import { blocklistEntryText } from './blocklistEntry'

/** A list may have two thousand; so many are drawn in one go. */
const PORTION = 120

interface TermChipsProps {
  readonly entries: readonly BlocklistEntry[]
  /** The same function at every drawing: only what changed is drawn again. */
  readonly onRemove: (entry: BlocklistEntry) => void
}

export const TermChips = memo(function TermChips({ entries, onRemove }: TermChipsProps) {
  const drawnCount = useGrowingCount(entries.length, PORTION)
  return (
    <ul className="qc-terms-list">
      {entries.slice(0, drawnCount).map(entry => (
        <TermChip key={blocklistEntryText(entry)} entry={entry} onRemove={onRemove} />
      ))}
    </ul>
  )
})

interface TermChipProps extends Pick<TermChipsProps, 'onRemove'> {
  readonly entry: BlocklistEntry
}

const TermChip = memo(function TermChip({ entry, onRemove }: TermChipProps) {
  const { t } = useI18n()
  const term = blocklistEntryText(entry)
  const hint =
    typeof entry === 'string'
      ? undefined
      : t('组合条件：{terms} 都出现才算命中', { terms: entry.join(t('、')) })
  const remove = (event: MouseEvent<HTMLElement>) => {
    focusNeighbour(event.currentTarget)
    onRemove(entry)
  }
  return (
    <li title={hint}>
      <span>{term}</span>
      {/* The style sheet draws its cross: thousands of icons would take long to lay out */}
      <button type="button" aria-label={t('删除词条「{term}」', { term })} onClick={remove} />
    </li>
  )
})

/** Whoever goes through the list by keyboard stays where they are. */
function focusNeighbour(button: HTMLElement): void {
  const item = button.parentElement
  const neighbour = item?.nextElementSibling ?? item?.previousElementSibling
  neighbour?.querySelector('button')?.focus({ preventScroll: true })
}
