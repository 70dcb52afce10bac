import type { Stateboard } from '../core/api/types'
import { useI18n } from '../core/i18n/LanguageProvider'
import { firstStateBoardMeters, parseStateBoard } from './stateBoard'
import './tavern/chapter.css'
import { chineseNumeral } from './tavern/chineseNumeral'

const SHOWN_METERS = 4

interface TavernChapterHeadingProps {
  /** The number of the reply among all replies, from 0; null while it is not known. */
  readonly ordinal: number | null
  readonly board: Stateboard | null | undefined
}

/** Number, place and first figures of a story's chapter. */
export function TavernChapterHeading({ ordinal, board }: TavernChapterHeadingProps) {
  const { lang, t } = useI18n()
  const parsed = parseStateBoard(board ?? {})
  const meters = firstStateBoardMeters(parsed, SHOWN_METERS)
  const number = ordinal !== null && lang === 'zh' ? chineseNumeral(ordinal) : ordinal
  return (
    // biome-ignore lint/a11y/useSemanticElements: a heading element may not hold the figures
    <div className="qc-tav-chap" role="heading" aria-level={3}>
      {number !== null && <b>{ordinal === 0 ? t('开场') : t('第 {n} 回', { n: number })}</b>}
      {parsed.scene && <span>{parsed.scene}</span>}
      <i aria-hidden="true" />
      {meters.length > 0 && (
        <div className="qc-tav-figures">
          {meters.map(({ key, meter }) => (
            <span key={key}>
              {key} <b>{meter.label}</b>
            </span>
          ))}
        </div>
      )}
    </div>
  )
}
