import { useI18n } from '../../../core/i18n/LanguageProvider'
import { hasChatCapability, type SideMode } from '../rules/capabilities'
import type { SideShelf } from '../rules/sideShelves'
import { FormText, StatusField } from './FormFields'
import { MarginHint } from './MarginHint'
import { PRICE_PAIRS } from './pricePairs'
import { KeepsChatToggle, SideCapabilityToggle } from './ShelfToggles'
import type { ModelEditorState } from './useModelEditor'
import { VideoOptionsPanel } from './VideoOptionsPanel'
import { droppedShelf } from './validateModelForm'

interface MediaField {
  readonly label: string
  readonly placeholder: string
}

interface MediaPrices {
  readonly price: MediaField
  readonly hint: string
  readonly cost: MediaField
  readonly unit: string
}

const MEDIA_PRICES = {
  image: {
    price: { label: '每张价格（元/次）', placeholder: '如 0.30' },
    hint: '按次计费：一次生成 n 张扣 n × 每张价；上游失败不扣费',
    cost: { label: '成本（元/张，选填）', placeholder: '如 0.80' },
    unit: 'asu.unitImage',
  },
  video: {
    price: { label: '每秒价格（元/秒）', placeholder: '如 0.50' },
    hint: '按秒计费：生成 n 秒视频扣 n × 每秒价；上游失败不扣费',
    cost: { label: '成本（元/秒，选填）', placeholder: '如 0.50' },
    unit: 'asu.unitSecond',
  },
  tts: {
    price: { label: '配音价格（元/千字）', placeholder: '如 3.00' },
    hint: '按千字计费：台词 n 个字扣 n ÷ 1000 × 每千字价；上游失败全退。留空或填 0 = 未定价，视频合成里的配音选择就看不到这一档',
    cost: { label: '成本（元/千字，选填）', placeholder: '如 0.154' },
    unit: 'asu.unitKchar',
  },
} as const satisfies Record<SideMode, MediaPrices>

interface SideSectionProps {
  readonly editor: ModelEditorState
  readonly shelf: SideShelf
  readonly markupMicros: number
}

/** What a model costs on one of the media shelves, and whether it stays there. */
export function SideSection({ editor, shelf, markupMicros }: SideSectionProps) {
  const { t } = useI18n()
  const { model, form } = editor
  const { price, hint, cost, unit } = MEDIA_PRICES[shelf.mode]
  const [names] = PRICE_PAIRS[shelf.mode]
  const isDropped = droppedShelf(form, model) !== null
  return (
    <>
      <fieldset className="qc-admin-set">
        <div className="qc-admin-pair">
          <FormText
            editor={editor}
            name={names.price}
            inputMode="decimal"
            disabled={isDropped}
            {...price}
            hint={t(hint)}
          />
          <FormText
            editor={editor}
            name={names.cost}
            inputMode="decimal"
            disabled={isDropped}
            {...cost}
            hint={
              <MarginHint
                priceRaw={form[names.price]}
                costRaw={form[names.cost]}
                unit={t(unit)}
                markupMicros={markupMicros}
              />
            }
          />
        </div>
        {shelf.mode === 'video' && (
          <VideoOptionsPanel
            bits={form.videoBits}
            disabled={isDropped}
            onChange={changed => editor.choose({ videoBits: { ...form.videoBits, ...changed } })}
          />
        )}
        <div className="qc-admin-pair">
          <StatusField editor={editor} />
        </div>
      </fieldset>
      <fieldset className="qc-admin-set">
        {model?.capabilities.includes(shelf.cap) && (
          <SideCapabilityToggle
            shelf={shelf}
            checked={form.providesSide}
            onChange={providesSide => editor.choose({ providesSide })}
          />
        )}
        <KeepsChatToggle
          shelf={shelf}
          checked={form.keepsChat}
          wasChat={hasChatCapability(model)}
          onChange={keepsChat => editor.choose({ keepsChat })}
        />
      </fieldset>
    </>
  )
}
