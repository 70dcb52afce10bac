import { RectangleHorizontal, RectangleVertical, Square } from 'lucide-react'
import type { Ref } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { TextArea } from '../../shell/kit/ui'
import { ChoiceRow } from '../shared/ChoiceRow'
import { StudioGroup } from '../shared/StudioGroup'
import { promptLimit } from './imageOrder'
import { IMAGE_COUNTS, IMAGE_SIZES, type ImageSize } from './imageSizes'
import type { ImageStudio } from './useImageStudio'

interface StudioProps {
  readonly studio: ImageStudio
}

export function ImageModelChoice({ studio: { form, state, imageModels, isGenerating } }: StudioProps) {
  const { t } = useI18n()
  return (
    <StudioGroup title={t('生图模型')}>
      <ChoiceRow
        label={t('生图模型')}
        options={imageModels.map(({ id, displayName, imagePricePerImageMicrounits }) => ({
          value: id,
          label: (
            <>
              {displayName}
              <small>{t('{price}/张', { price: formatMoney(imagePricePerImageMicrounits ?? 0) })}</small>
            </>
          ),
        }))}
        value={state.modelId}
        disabled={isGenerating}
        onChange={modelId => form.set({ modelId })}
      />
    </StudioGroup>
  )
}

export function PromptField({ studio, ref }: StudioProps & { readonly ref: Ref<HTMLTextAreaElement> }) {
  const { t } = useI18n()
  const { form, state, isGenerating } = studio
  return (
    <StudioGroup title={t('画面描述')}>
      <TextArea
        ref={ref}
        className="qc-img-prompt"
        aria-label={t('画面描述')}
        placeholder={t(placeholderOf(studio))}
        value={state.prompt}
        maxLength={promptLimit(state)}
        disabled={isGenerating}
        onChange={prompt => form.set({ prompt })}
      />
    </StudioGroup>
  )
}

function placeholderOf({ state: { edit, references }, refSupported }: ImageStudio): string {
  if (edit?.mask) return '说说圈选的地方要怎么改，例如：帽子换成蓝色礼帽'
  if (edit) return '说说这张图要怎么改，例如：背景换成雪山，人物不动'
  const hasReferences = refSupported && (references.self !== null || references.target !== null)
  return hasReferences
    ? '可选：补充说明，如保持人物长相/戴上参考图的徽章'
    : '描述想要的画面，例如：夜色下的江南水乡，水墨风'
}

const SIZE_ICONS = {
  '1024x1024': <Square size={14} className="qc-icon" />,
  '1024x768': <RectangleHorizontal size={15} className="qc-icon" />,
  '768x1024': <RectangleVertical size={15} className="qc-icon" />,
} as const satisfies Record<ImageSize, unknown>

export function ImageOptions({ studio: { form, state, isGenerating } }: StudioProps) {
  const { t } = useI18n()
  const isEditing = state.edit !== null
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be laid out like the groups beside it
    <div className="qc-studio-group" role="group" aria-label={t('生成参数')}>
      <header>
        <b>{t('画面尺寸')}</b>
        {isEditing && <span>{t('· 跟随要改的图')}</span>}
      </header>
      <ChoiceRow
        label={t('画面尺寸')}
        options={IMAGE_SIZES.map(({ id, label, hint }) => ({
          value: id,
          hint,
          label: (
            <>
              {SIZE_ICONS[id]}
              {t(label)}
            </>
          ),
        }))}
        value={state.size}
        disabled={isGenerating || isEditing}
        onChange={size => form.set({ size })}
      />
      <header>
        <b>{t('生成张数')}</b>
      </header>
      <ChoiceRow
        label={t('生成张数')}
        options={IMAGE_COUNTS.map(n => ({ value: String(n), label: t('{n} 张', { n }) }))}
        value={String(state.count)}
        disabled={isGenerating}
        onChange={chosen => form.set({ count: IMAGE_COUNTS.find(n => String(n) === chosen) ?? 1 })}
      />
    </div>
  )
}
