import type { ReactNode } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { NO_VALUE } from '../../../shell/format'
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
  const { t } = useI18n()
  const input = inputCostLines(model, markupMicros)
  const output = outputCostLines(model, markupMicros)
  const facts: readonly (readonly [label: string, value: ReactNode])[] = [
    ['输入价 / 百万', inputPriceText(model)],
    ['输出价 / 百万', outputPriceText(model)],
    ['上下文', contextCellText(model)],
    [
      '成本',
      input.length + output.length > 0 && (
        <>
          <CostLines lines={input} />
          <CostLines lines={output} />
        </>
      ),
    ],
    ['价格版本', model.priceVersion],
  ]
  return (
    <div className="qc-model-facts">
      <div className="qc-admin-tags">
        <GroupTags model={model} groupNames={groupNames} />
        <SupplyChips model={model} />
      </div>
      <SupplyNotes model={model} />
      <dl className="is-rows">
        {facts.map(
          ([label, value]) =>
            value &&
            value !== NO_VALUE && (
              <div key={label}>
                <dt>{t(label)}</dt>
                <dd>{value}</dd>
              </div>
            ),
        )}
      </dl>
    </div>
  )
}
