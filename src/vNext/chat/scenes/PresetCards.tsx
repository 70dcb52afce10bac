import type { RefObject } from 'react'
import type { Preset } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useElementWidth } from '../../shell/kit/device/useElementWidth'
import { FIRST_LOTS } from '../../shell/kit/ui/table/RowLot'
import { RowLots } from '../../shell/kit/ui/table/RowLots'
import { useTypicalHeight } from '../../shell/kit/ui/table/useTypicalHeight'

const CARD_PX = 150
const GAP_PX = 8
/** With two lines under its name. */
const CARD_HEIGHT = 88
const wordsOf = ({ name, intro }: Preset) => `${name}\n${intro ?? ''}`

interface PresetCardsProps {
  readonly presets: readonly Preset[]
  readonly onPick: (preset: Preset) => void
}

/** Side by side, as many as there is room for. */
export function PresetCards({ presets, onPick }: PresetCardsProps) {
  const { ref, width } = useElementWidth<HTMLDivElement>()
  const perLine = Math.max(1, Math.floor(((width ?? 0) + GAP_PX) / (CARD_PX + GAP_PX)))
  return (
    <div ref={ref} className="qc-preset-cards">
      {width !== null && (
        <CardLines key={perLine} list={ref} perLine={perLine} presets={presets} onPick={onPick} />
      )}
    </div>
  )
}

interface CardLinesProps extends PresetCardsProps {
  readonly list: RefObject<HTMLElement | null>
  readonly perLine: number
}

/** Each lot is a line of cards, so that none has a hole. */
function CardLines({ list, perLine, presets, onPick }: CardLinesProps) {
  const { t } = useI18n()
  const isLong = presets.length > FIRST_LOTS * perLine
  const cardHeight = useTypicalHeight(list, CARD_HEIGHT / perLine, isLong)
  return (
    <RowLots
      rows={presets}
      lotSize={perLine}
      guessedRowHeight={cardHeight}
      wordsOf={wordsOf}
      draw={line =>
        line.map(preset => (
          <button key={preset.id} data-row={preset.id} type="button" onClick={() => onPick(preset)}>
            <b>{t(preset.name)}</b>
            {preset.intro && <small>{t(preset.intro)}</small>}
          </button>
        ))
      }
    />
  )
}
