import { type MouseEvent, type ReactNode, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useScrollState } from '../device/useScrollState'
import { classes } from './classes'
import './filterRow.css'

/** Filter chips on one line that scrolls sideways, or unfolded onto several. */
export function FilterRow({ label, children }: { label: string; children: ReactNode }) {
  const { t } = useI18n()
  const [isExpanded, setIsExpanded] = useState(false)
  const { ref, isClipped, isAtEnd, onScroll } = useScrollState<HTMLDivElement>(isExpanded)

  return (
    <div className="qc-filter">
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be a scrolling row */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: browsers show what has the focus by themselves */}
      <div
        ref={ref}
        className={classes(
          'qc-filter-row',
          isExpanded && 'is-expanded',
          isClipped && !isExpanded && 'is-clipped',
          isAtEnd && 'is-atend',
        )}
        role="group"
        aria-label={label}
        onScroll={onScroll}
        onClick={showWhole}
      >
        {children}
      </div>
      {(isClipped || isExpanded) && (
        <button
          type="button"
          className="qc-filter-toggle"
          aria-expanded={isExpanded}
          onClick={() => setIsExpanded(!isExpanded)}
        >
          {t(isExpanded ? '收起' : '展开')}
        </button>
      )}
    </div>
  )
}

/** What fades out at the edge shows itself whole once it is pressed. */
function showWhole({ target }: MouseEvent) {
  if (target instanceof Element)
    target.closest('button')?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
}
