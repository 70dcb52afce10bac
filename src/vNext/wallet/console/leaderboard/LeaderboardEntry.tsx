/*
 * Draws one ranked model as a button row, with the full facts below it while it is open. The open
 * state belongs to the parent: a click only hands the slug to onToggle, and the change comes back
 * as isOpen. The facts are mounted only for an open entry, so closed rows cost little in a long
 * list.
 */
import { ChevronDown } from 'lucide-react'
import { type CSSProperties, memo, useId } from 'react'
import type { LeaderboardModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip } from '../../../shell/kit/ui'
import '../../styles/facts.css'
import './leaderboard.css'
import {
  countryFlagEmoji,
  formatContextTokens,
  formatLatency,
  formatScore,
  formatTokenSpeed,
  formatUsd,
} from './metrics'

interface LeaderboardEntryProps {
  readonly rank: number
  readonly model: LeaderboardModel
  /** The value that it is ranked by. */
  readonly value: string
  /**
   * Concerns the ranked value only; ModelFacts decides for itself whether to mark the intelligence
   * score.
   */
  readonly isEstimated: boolean
  /** In per cent. */
  readonly bar: number | null
  readonly isOpen: boolean
  /**
   * Takes the slug so that one function can serve all rows. It must keep its identity between
   * renders, because memo compares props shallowly and a new function would redraw each entry.
   */
  readonly onToggle: (slug: string) => void
}

export const LeaderboardEntry = memo(function LeaderboardEntry({
  rank,
  model,
  value,
  isEstimated,
  bar,
  isOpen,
  onToggle,
}: LeaderboardEntryProps) {
  const { t } = useI18n()
  // Names the facts for aria-controls, which is set only while open, since no element has this id
  // otherwise. A null bar leaves out the meter, whereas 0 still draws an empty one.
  const detailId = useId()
  return (
    <li>
      <button
        type="button"
        className="qc-lead-row"
        aria-expanded={isOpen}
        aria-controls={isOpen ? detailId : undefined}
        onClick={() => onToggle(model.slug)}
      >
        <span className="qc-rank">{rank}</span>
        <span className="qc-lead-name">
          <span>
            <b className="qc-ellipsis">{model.shortName}</b>
            {model.isOpenWeights && <Chip>{t('ch.openWeights')}</Chip>}
          </span>
          {countryFlagEmoji(model.creatorCountry)} {model.creatorName}
        </span>
        {bar !== null && (
          <span className="qc-meter" style={{ '--p': `${bar}%` } as CSSProperties}>
            <i />
          </span>
        )}
        <span className="qc-lead-value">
          {isEstimated && <i title={t('Artificial Analysis 标注为估算值')}>{t('估')}</i>}
          {value}
        </span>
        <ChevronDown size={16} className="qc-icon" />
      </button>
      {isOpen && <ModelFacts id={detailId} model={model} />}
    </li>
  )
})

function ModelFacts({ id, model }: { id: string; model: LeaderboardModel }) {
  const { t } = useI18n()
  // A missing score is written as NO_VALUE, and the remark "estimated" must not follow that.
  const isEstimated = model.intelligenceIndex !== null && model.intelligenceIndexIsEstimated
  // Pairs of a text key and a finished value. The text key also serves as the React key below, so
  // no label may occur twice.
  const facts = [
    ['综合智能', formatScore(model.intelligenceIndex) + (isEstimated ? t('（估算）') : '')],
    ['编程指数', formatScore(model.codingIndex)],
    ['智能体指数', formatScore(model.agenticIndex)],
    ['输入价 /1M', formatUsd(model.priceInputUsdPer1m)],
    ['输出价 /1M', formatUsd(model.priceOutputUsdPer1m)],
    ['混合价 /1M', formatUsd(model.priceBlendedUsdPer1m)],
    ['输出速度', formatTokenSpeed(model.outputTokensPerSecond)],
    ['首答延迟', formatLatency(model.timeToFirstAnswerSeconds)],
    ['上下文', formatContextTokens(model.contextWindowTokens)],
    ['发布', model.releaseDate],
    ['推理模型', t(model.isReasoning ? '是' : '否')],
    ['权重', t(model.isOpenWeights ? 'ch.openWeights' : '闭源')],
  ] as const
  return (
    <dl id={id} className="qc-lead-more">
      {facts.map(([label, value]) => (
        <div key={label}>
          <dt>{t(label)}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}
