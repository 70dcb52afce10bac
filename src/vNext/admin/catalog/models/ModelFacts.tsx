/*
 * Lays out the body of a model card as tags, notes and a list of named facts. The price and cost
 * texts come from the shared rules, so this part only decides which facts apply. A model that
 * sells media alone loses its input price and context, and the cost row needs at least one line.
 */
import type { ReactNode } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { isMediaOnlyModel } from '../rules/capabilities'
import { inputCostLines, outputCostLines } from '../rules/costLines'
import { contextCellText, inputPriceText, outputPriceText } from '../rules/priceCells'
import { type GroupNames, GroupTags, SupplyChips, SupplyNotes } from './ModelCells'
import { CostLines } from './PriceCells'

interface ModelFactsProps {
  readonly model: AdminModel
  readonly groupNames: GroupNames
  readonly markupMicros: number
}

/** All that a card says of a model below its name. */
export function ModelFacts({ model, groupNames, markupMicros }: ModelFactsProps) {
  // Both lists are made before drawing, because the cost row appears if either has a line: 0 input
  // and 2 output lines still give one row.
  const input = inputCostLines(model, markupMicros)
  const output = outputCostLines(model, markupMicros)
  const sellsTokens = !isMediaOnlyModel(model)
  return (
    <div className="qc-model-facts">
      <div className="qc-admin-tags">
        <GroupTags model={model} groupNames={groupNames} />
        <SupplyChips model={model} />
      </div>
      <SupplyNotes model={model} />
      <dl className="is-rows">
        {sellsTokens && <Fact name="输入价 / 百万">{inputPriceText(model)}</Fact>}
        <Fact name="输出价 / 百万">{outputPriceText(model)}</Fact>
        {sellsTokens && <Fact name="上下文">{contextCellText(model)}</Fact>}
        {input.length + output.length > 0 && (
          <Fact name="成本">
            <CostLines lines={input} />
            <CostLines lines={output} />
          </Fact>
        )}
        <Fact name="价格版本">{model.priceVersion}</Fact>
      </dl>
    </div>
  )
}

interface FactProps {
  /** A text key. */
  readonly name: string
  readonly children: ReactNode
}

/**
 * Only the name is translated here; the children must arrive as finished text.
 */
function Fact({ name, children }: FactProps) {
  const { t } = useI18n()
  return (
    <div>
      <dt>{t(name)}</dt>
      <dd>{children}</dd>
    </div>
  )
}
