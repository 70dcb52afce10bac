import { useI18n } from '../../../core/i18n/LanguageProvider'
import { hasChatCapability, type SideMode } from '../rules/capabilities'
import type { SideShelf } from '../rules/sideShelves'
import { FormText, StatusField } from './FormFields'
import { MarginHint } from './MarginHint'
import { SIDE_PRICES } from './pricePairs'
import { KeepsChatToggle, SideCapabilityToggle } from './ShelfToggles'
import type { ModelEditorState } from './useModelEditor'
import { VideoOptionsPanel } from './VideoOptionsPanel'
import { droppedShelf } from './validateModelForm'

interface MediaTexts {
  /** Examples. */
  readonly price: string
  readonly cost: string
  readonly hint: string
  readonly unit: string
}

const MEDIA_TEXTS = {
  image: {
    price: '如 0.30',
    hint: '按次计费：一次生成 n 张扣 n × 每张价；上游失败不扣费',
    cost: '如 0.80',
    unit: 'asu.unitImage',
  },
  video: {
    price: '如 0.50',
    hint: '按秒计费：生成 n 秒视频扣 n × 每秒价；上游失败不扣费',
    cost: '如 0.50',
    unit: 'asu.unitSecond',
  },
  tts: {
    price: '如 3.00',
    hint: '按千字计费：台词 n 个字扣 n ÷ 1000 × 每千字价；上游失败全退。留空或填 0 = 未定价，视频合成里的配音选择就看不到这一档',
    cost: '如 0.154',
    unit: 'asu.unitKchar',
  },
} as const satisfies Record<SideMode, MediaTexts>

interface SideSectionProps {
  readonly editor: ModelEditorState
  readonly shelf: SideShelf
  readonly markupMicros: number
}

/** What a model costs on one of the media shelves, and whether it stays there. */
export function SideSection({ editor, shelf, markupMicros }: SideSectionProps) {
  const { t } = useI18n()
  const { model, form } = editor
  const texts = MEDIA_TEXTS[shelf.mode]
  const { price, cost } = SIDE_PRICES[shelf.mode]
  const isDropped = droppedShelf(form) !== null
  return (
    <>
      <fieldset className="qc-admin-set">
        <div className="qc-admin-pair">
          <FormText
            editor={editor}
            name={price}
            inputMode="decimal"
            disabled={isDropped}
            placeholder={texts.price}
            hint={t(texts.hint)}
          />
          <FormText
            editor={editor}
            name={cost}
            inputMode="decimal"
            disabled={isDropped}
            placeholder={texts.cost}
            hint={
              <MarginHint
                priceRaw={form[price]}
                costRaw={form[cost]}
                unit={t(texts.unit)}
                markupMicros={markupMicros}
              />
            }
          />
        </div>
        {shelf.mode === 'video' && <VideoOptionsPanel editor={editor} disabled={isDropped} />}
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
