import { ChevronDown } from 'lucide-react'
import { type RefObject, useState } from 'react'
import { useStore } from 'zustand'
import type { Model, VideoSample, Wallet } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney } from '../../../shell/kit/format'
import { Banner, Choice, SegmentedControl, TextArea } from '../../../shell/kit/ui'
import { LowBalanceBanner } from '../../shared/LowBalanceBanner'
import { NoModelState } from '../../shared/NoModelState'
import { mayRetry } from '../../shared/outcomes'
import { StudioGo } from '../../shared/StudioGo'
import { StudioGroup } from '../../shared/StudioGroup'
import { SampleStrip } from '../samples/SampleStrip'
import type { ShotForm } from './createShotForm'
import { PromptIdeas } from './PromptIdeas'
import { RatioGroup } from './RatioGroup'
import { ReferenceGroup } from './ReferenceGroup'
import { SecondsGroup } from './SecondsGroup'
import { SoundGroup } from './SoundGroup'
import { shotCost, shotRules, VIDEO_PROMPT_MAX_CHARS } from './shotForm'
import './singleShot.css'
import { isLowBalance, type ShotSubmission } from './useShotSubmission'
import { VideoModelSheet } from './VideoModelSheet'

/** From here on the counter tells how much room is left. */
const COUNTED_FROM = 0.8 * VIDEO_PROMPT_MAX_CHARS

interface SingleShotProps {
  readonly form: ShotForm
  readonly submission: ShotSubmission
  readonly models: readonly Model[]
  readonly wallet: Wallet | null
  readonly samples: readonly VideoSample[] | undefined
  readonly promptField: RefObject<HTMLTextAreaElement | null>
  readonly focusPrompt: () => void
}

/** The form of a single video. */
export function SingleShot({ samples, ...props }: SingleShotProps) {
  const { t } = useI18n()
  const { form, models, focusPrompt } = props
  const slot = useStore(form.store, state => state.slot)
  const trySample = (sample: VideoSample) => {
    const isTaken = form.trySample(sample)
    if (isTaken) focusPrompt()
    return isTaken
  }
  return (
    <>
      {slot && (
        <div className="qc-vid-retake" role="status">
          {t('正在补拍原剧集第 {n} 镜', { n: slot.shotIndex + 1 })}
          <Choice active={false} onClick={() => form.set({ slot: null })}>
            {t('改为独立镜头')}
          </Choice>
        </div>
      )}
      <SampleStrip samples={samples} onTry={trySample} />
      {models.length === 0 ? (
        <NoModelState
          title="现在还不能生成视频"
          feedback="【生成视频】我想用生成视频，但页面显示没有可用的模型。"
        />
      ) : (
        <ShotSettings {...props} />
      )}
    </>
  )
}

function ShotSettings({
  form,
  submission,
  models,
  wallet,
  promptField,
  focusPrompt,
}: Omit<SingleShotProps, 'samples'>) {
  const { t } = useI18n()
  const state = useStore(form.store)
  const [isPicking, setIsPicking] = useState(false)
  const { prompt, seconds, ratio, generateAudio, fromImage, reference, isUploading } = state
  const model = models.find(({ id }) => id === state.modelId) ?? null
  const rules = shotRules(model?.capabilities ?? [], fromImage)
  const { isImageToVideo } = rules
  const { busy, error } = submission

  const cost = shotCost(model, seconds)
  const isShort = wallet !== null && wallet.availableMicrounits < cost
  const isReferenceReady = !isImageToVideo || (reference !== null && !isUploading)
  const canSubmit = !busy && model !== null && prompt.trim() !== '' && !isShort && isReferenceReady
  const submit = () => {
    if (canSubmit) submission.run(form.request())
  }
  const pickIdea = (idea: string) => {
    form.set({ prompt: idea })
    focusPrompt()
  }
  const priceOf = (model: Model) =>
    t('{price}/秒', { price: formatMoney(model.videoPricePerSecondMicrounits ?? 0) })
  const imageOnlyText = t('该档为图生视频专享，请先上传参考图')

  return (
    <>
      <StudioGroup title={t('模型')}>
        <button
          type="button"
          className="qc-vid-modelpick"
          aria-label={
            model
              ? t('当前视频模型 {name}，点按切换', { name: `${model.displayName} ${priceOf(model)}` })
              : t('选择视频模型')
          }
          disabled={busy}
          onClick={() => setIsPicking(true)}
        >
          <span>{model?.displayName ?? t('选择视频模型')}</span>
          {model && <small>{priceOf(model)}</small>}
          <ChevronDown size={16} className="qc-icon" />
        </button>
      </StudioGroup>
      {rules.takesImage && (
        <StudioGroup title={t('生成方式')}>
          <div title={rules.imageOnly ? imageOnlyText : undefined}>
            <SegmentedControl
              block
              label={t('生成方式')}
              options={[
                { value: 'text', label: t('文生视频'), disabled: busy || rules.imageOnly },
                { value: 'image', label: t('图生视频'), disabled: busy },
              ]}
              value={isImageToVideo ? 'image' : 'text'}
              onChange={value => form.set({ fromImage: value === 'image' })}
            />
          </div>
        </StudioGroup>
      )}
      {isImageToVideo && <ReferenceGroup form={form} disabled={busy} />}
      <StudioGroup
        title={t('画面描述')}
        value={prompt.length > COUNTED_FROM && `${prompt.length}/${VIDEO_PROMPT_MAX_CHARS}`}
      >
        <TextArea
          ref={promptField}
          className="qc-img-prompt"
          aria-label={t('画面描述')}
          rows={4}
          maxLength={VIDEO_PROMPT_MAX_CHARS}
          placeholder={t('描述想要的画面与运镜，例如：晨雾中的青石板老街，镜头缓缓推近')}
          value={prompt}
          disabled={busy}
          onChange={text => form.set({ prompt: text })}
        />
        <PromptIdeas prompt={prompt} isImageToVideo={isImageToVideo} disabled={busy} onPick={pickIdea} />
      </StudioGroup>
      <SecondsGroup
        seconds={seconds}
        rules={rules.seconds}
        disabled={busy}
        onChange={next => form.set({ seconds: next })}
      />
      <RatioGroup
        ratio={ratio}
        options={rules.ratios}
        isImageToVideo={isImageToVideo}
        disabled={busy}
        onChange={next => form.set({ ratio: next })}
      />
      <SoundGroup
        isOn={generateAudio}
        fixed={rules.fixedAudio}
        disabled={busy}
        onChange={isOn => form.set({ generateAudio: isOn })}
      />
      <StudioGo
        cost={cost}
        busy={busy}
        disabled={!canSubmit}
        onClick={submit}
        notices={
          <>
            <LowBalanceBanner
              from="videos"
              refusal={error && isLowBalance(error) ? error.message : null}
              warning={t('可用余额不足以生成本段视频')}
              cost={cost}
              wallet={wallet}
            />
            {error && !isLowBalance(error) && (
              <Banner
                tone="danger"
                action={
                  mayRetry(error) && (
                    <button type="button" className="is-action" onClick={submit}>
                      {t('重试')}
                    </button>
                  )
                }
              >
                {error.message}
              </Banner>
            )}
          </>
        }
      >
        {t('生成')}
      </StudioGo>
      <VideoModelSheet
        open={isPicking}
        models={models}
        activeId={state.modelId}
        onPick={modelId => form.set({ modelId })}
        onClose={() => setIsPicking(false)}
      />
    </>
  )
}
