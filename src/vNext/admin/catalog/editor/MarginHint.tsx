import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney } from '../../../shell/kit/format'
import { PRICE_SEPARATOR } from '../../../shell/kit/models'
import { marginVerdictTone } from '../rules/costLines'
import { formatMarkup, marginFromText } from '../rules/priceFloor'

interface MarginHintProps {
  /** As typed, in yuan. */
  readonly priceRaw: string
  readonly costRaw: string
  /** What the price is for, translated. */
  readonly unit: string
  readonly markupMicros: number
}

/** What a price earns over its cost, while either is typed. */
export function MarginHint({ priceRaw, costRaw, unit, markupMicros }: MarginHintProps) {
  const { t } = useI18n()
  const verdict = marginFromText(priceRaw, costRaw, markupMicros)
  if (!verdict) return t('填好两个数后这里显示毛利')
  if (verdict.kind === 'no-cost') return t('未登记成本')
  const tone = marginVerdictTone(verdict)
  if (verdict.kind === 'below-cost') {
    const n = formatMoney(verdict.lossMicro, { symbol: '' })
    return <span className={`is-${tone}`}>{t('低于成本——每{unit}亏 ¥{n}', { unit, n })}</span>
  }
  const ratio = t('≈ 成本 ×{n}', { n: verdict.ratio })
  if (verdict.kind === 'ok') return ratio
  const floor = t('低于保护价（成本 ×{n}）', { n: formatMarkup(markupMicros) })
  return (
    <span className={`is-${tone}`}>
      {floor}
      {PRICE_SEPARATOR}
      <span className="qc-model-ratio">{ratio}</span>
    </span>
  )
}
