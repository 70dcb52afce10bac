/*
 * Table cells that show what a model costs its users and, below that, lines on the supplier's
 * cost. Each cell splits the price parts into a first one, shown by Price, and the rest, shown as
 * small Detail lines; the cost lines follow, coloured by the verdict on their margin. The hover
 * title joins the full price text and the same cost lines. NO_VALUE stands in where there is no
 * price.
 */
import type { AdminModel } from '../../../core/api/types'
import { NO_VALUE } from '../../../shell/kit/format'
import { PRICE_SEPARATOR } from '../../../shell/kit/models'
import { isImageOnlyModel, isMediaOnlyModel, isVideoOnlyModel } from '../rules/capabilities'
import { type CostLine, inputCostLines, marginVerdictTone, outputCostLines } from '../rules/costLines'
import { inputPriceParts, inputPriceText, outputPriceParts, outputPriceText } from '../rules/priceCells'

interface PriceCellProps {
  readonly model: AdminModel
  /** The multiplier of the price floor. */
  readonly markupMicros: number
}

/**
 * The placeholder is left out, so that the title of a model without a price holds its cost lines
 * alone.
 */
const tooltip = (prices: string, costs: readonly CostLine[]) =>
  [...(prices === NO_VALUE ? [] : [prices]), ...costs.map(({ text }) => text)].join(PRICE_SEPARATOR)

export function InputPriceCell({ model, markupMicros }: PriceCellProps) {
  if (isMediaOnlyModel(model)) return <Price text={NO_VALUE} />
  const costs = inputCostLines(model, markupMicros)
  // The default applies only when the list of parts is empty.
  const [price = NO_VALUE, ...others] = inputPriceParts(model)
  return (
    <div title={tooltip(inputPriceText(model), costs)}>
      <Price text={price} />
      {others.map(text => (
        <Detail key={text} text={text} />
      ))}
      <CostLines lines={costs} />
    </div>
  )
}

export function OutputPriceCell({ model, markupMicros }: PriceCellProps) {
  const costs = outputCostLines(model, markupMicros)
  const [price = NO_VALUE, ...others] = outputPriceParts(model)
  // A voice stands last.
  const unpriced = lacksVoicePrice(model) ? others.length : -1
  // `unpriced` counts from the price itself, which is 0: with one other part it is 1, and index 0
  // + 1 marks that part. With none it is 0 and the price turns red, while -1 matches nothing.
  return (
    <div title={tooltip(outputPriceText(model), costs)}>
      <Price text={price} isDanger={unpriced === 0} />
      {others.map((text, index) => (
        <Detail key={text} text={text} look={index + 1 === unpriced ? 'is-danger' : undefined} />
      ))}
      <CostLines lines={costs} />
    </div>
  )
}

function lacksVoicePrice(model: AdminModel): boolean {
  const sellsVoice =
    model.capabilities.includes('tts') && !isImageOnlyModel(model) && !isVideoOnlyModel(model)
  // Null, undefined and 0 all count as no price.
  return sellsVoice && !model.ttsPricePerKcharMicrounits
}

export function CostLines({ lines }: { readonly lines: readonly CostLine[] }) {
  return lines.map(({ text, verdict }) => (
    <Detail key={text} text={text} look={`is-${marginVerdictTone(verdict)}`} />
  ))
}

interface DetailProps {
  readonly text: string
  readonly look?: string | undefined
}

/** A line below the price. Where it breaks, the dot ends a line and does not begin one. */
function Detail({ text, look }: DetailProps) {
  return <small className={look}>{text.replaceAll(PRICE_SEPARATOR, '\u00a0· ')}</small>
}

/** The amount stands out from what it is for. */
function Price({ text, isDanger = false }: { readonly text: string; readonly isDanger?: boolean }) {
  // This comes before the test for danger, so a bare placeholder stays dim even when it is
  // flagged.
  if (text === NO_VALUE) return <span className="qc-dim">{text}</span>
  if (isDanger) return <span className="is-danger">{text}</span>
  // "¥1,200.5 / x" gives "¥1,200.5" in bold and the rest plain. A text that does not begin with ¥
  // gives an empty amount and stays plain as a whole.
  const amount = /^¥[\d.,]+/.exec(text)?.[0] ?? ''
  return (
    <>
      <b>{amount}</b>
      {text.slice(amount.length)}
    </>
  )
}
