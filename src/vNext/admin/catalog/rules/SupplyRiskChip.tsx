/*
 * Renders a chip for the supply risk that modelSupplyRisk finds in a model, and nothing when it
 * finds none. The risk supplies the chip's class, and its label and title as text keys.
 */
import type { ModelSupply } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { classes } from '../../../shell/kit/ui'
import '../../../shell/kit/ui/chips.css'
import './supply.css'
import { modelSupplyRisk } from './supplyRisk'

interface SupplyRiskChipProps {
  /** A model, or its entry in the health list. */
  readonly m: ModelSupply
  readonly small?: boolean
}

export function SupplyRiskChip({ m, small = false }: SupplyRiskChipProps) {
  const { t } = useI18n()
  const risk = modelSupplyRisk(m)
  if (!risk) return null
  return (
    <span className={classes(risk.chip, small && 'is-small')} title={t(risk.title)}>
      {t(risk.label)}
    </span>
  )
}
