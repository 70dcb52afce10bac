import { Clapperboard } from 'lucide-react'
import { useState } from 'react'
import { useStore } from 'zustand'
import { useI18n } from '../../core/i18n/LanguageProvider'
import {
  BusyButton,
  Choice,
  Field,
  FieldError,
  GenerationProgress,
  Select,
  TextArea,
  useToast,
} from '../../shell/kit/ui'
import { ChoiceRow } from '../shared/ChoiceRow'
import { createOverwriteGuard } from '../shared/createOverwriteGuard'
import { StudioGroup } from '../shared/StudioGroup'
import type { Factory } from './createFactory'
import { EXAMPLE_STORIES } from './exampleStories'
import { hasStoredRequest, MAX_SERIES_SHOTS, MIN_SERIES_SHOTS, storyModelOf } from './seriesPlan'
import { useStoryboardGuard } from './useStoryboardGuard'

const MAX_STORY_CHARS = 1000
/** From here on the counter tells how much room is left. */
const COUNTED_FROM = 0.8 * MAX_STORY_CHARS

/** A storyboard takes about this long. */
const TYPICAL_SECONDS = 20

const SHOT_COUNTS = Array.from({ length: MAX_SERIES_SHOTS - MIN_SERIES_SHOTS + 1 }, (_, index) =>
  String(MIN_SERIES_SHOTS + index),
)

/** The story, and what makes a storyboard of it. */
export function StoryForm({ factory }: { factory: Factory }) {
  const { t } = useI18n()
  const state = useStore(factory.store)
  const { story, shotCount, seriesId, writingSince, isShooting, storyError, chatModels } = state
  const model = storyModelOf(state)
  const { ask, question } = useStoryboardGuard(state.shots)
  const isWriting = writingSince !== null
  const isFixed = isWriting || isShooting || hasStoredRequest(state)
  return (
    <>
      {question}
      {seriesId === null && <StoryIntro story={story} onPick={example => factory.set({ story: example })} />}
      <StudioGroup
        title={t('你的故事')}
        value={story.length > COUNTED_FROM && `${story.length}/${MAX_STORY_CHARS}`}
      >
        <TextArea
          className="qc-img-prompt"
          aria-label={t('你的故事')}
          rows={4}
          maxLength={MAX_STORY_CHARS}
          placeholder={t('把故事讲给我：主角是谁、想做什么、遇到什么波折、最后怎样（1000 字以内）')}
          value={story}
          disabled={isShooting}
          onChange={text => factory.set({ story: text })}
        />
      </StudioGroup>
      <div className="qc-fac-pair">
        <div className="qc-fac-count">
          <span className="qc-label">{t('镜头数')}</span>
          <ChoiceRow
            label={t('镜头数')}
            options={SHOT_COUNTS.map(count => ({ value: count, label: count }))}
            value={String(shotCount)}
            disabled={isFixed}
            onChange={count => factory.set({ shotCount: Number(count) })}
          />
        </div>
        <Field label={t('分镜模型')}>
          <Select
            options={chatModels.map(({ id, displayName }) => ({ value: id, label: displayName }))}
            value={model?.id ?? ''}
            disabled={isFixed}
            onChange={factory.chooseStoryModel}
          />
        </Field>
      </div>
      <div className="qc-fac-write">
        <BusyButton
          block
          variant={seriesId === null ? 'primary' : 'plain'}
          busy={isWriting}
          disabled={story.trim() === '' || !model || isFixed}
          onClick={() => ask(() => void factory.generateStoryboard())}
        >
          <Clapperboard size={17} className="qc-icon" />
          {t(seriesId === null ? '生成分镜' : '重新生成分镜（新建一部剧）')}
        </BusyButton>
        {writingSince !== null && (
          <GenerationProgress
            startedAtMs={writingSince}
            typicalSeconds={TYPICAL_SECONDS}
            stages={[]}
            hint={t('通常不到一分钟；可以先离开，回来就能看到')}
          />
        )}
        {storyError && <FieldError>{storyError}</FieldError>}
      </div>
    </>
  )
}

const STEPS = [
  '写一段小故事（谁、想做什么、遇到什么、结果如何）',
  '生成分镜后逐条改到满意，台词是给配音用的',
  '一键连拍；全部完成后在任务页把整组合成一条片',
] as const

interface StoryIntroProps {
  readonly story: string
  readonly onPick: (story: string) => void
}

function StoryIntro({ story, onPick }: StoryIntroProps) {
  const { t } = useI18n()
  const toast = useToast()
  const [mayReplace] = useState(createOverwriteGuard)
  const pick = (example: string) => {
    const isExample = EXAMPLE_STORIES.some(known => t(known) === story)
    if (isExample || mayReplace(example, story, t(example))) onPick(t(example))
    else toast(t('这会替换掉你正在写的描述，5 秒内再点一次确认'))
  }
  return (
    <StudioGroup title={t('三步做一部小短剧')}>
      <ol className="qc-fac-steps">
        {STEPS.map(step => (
          <li key={step}>{t(step)}</li>
        ))}
      </ol>
      <div className="qc-studio-choices">
        {EXAMPLE_STORIES.map((example, index) => (
          <Choice key={example} active={false} title={t(example)} onClick={() => pick(example)}>
            {t('示例 {n}', { n: index + 1 })}
          </Choice>
        ))}
      </div>
    </StudioGroup>
  )
}
