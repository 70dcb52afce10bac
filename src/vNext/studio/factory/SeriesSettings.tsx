import { type FocusEvent, useState } from 'react'
import { useStore } from 'zustand'
import type { Model } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { Checkbox, Field, Select, TextInput } from '../../shell/kit/ui'
import { StudioGroup } from '../shared/StudioGroup'
import { acceptsVideoReference, isImageOnlyVideoModel, VIDEO_RATIO_OPTIONS } from '../videos/rules/videoFrame'
import { clampVideoSeconds, type VideoSecondsRules } from '../videos/rules/videoSeconds'
import type { Factory } from './createFactory'
import { RoleImage } from './RoleImage'
import type { SeriesPlan } from './seriesPlan'

const AUTO = 'auto' as const

/** What all shots of the series share. */
export function SeriesSettings({ factory, plan }: { factory: Factory; plan: SeriesPlan }) {
  const { t } = useI18n()
  const state = useStore(factory.store)
  const { videoModels, seconds, ratio, generateAudio, isShooting } = state
  const { model, isModelGone, secondsRules, ratios, fixedAudio } = plan
  const usesRole = state.roleDataUrl !== null && !state.skipRoleRef

  const labelOf = ({ displayName, videoPricePerSecondMicrounits = 0, capabilities }: Model) => {
    const price = `${formatMoney(videoPricePerSecondMicrounits ?? 0)}/${t('秒')}`
    const note = isImageOnlyVideoModel(capabilities) ? `${price} · ${t('需角色图')}` : price
    return t('{name}（{note}）', { name: displayName, note })
  }
  const models = videoModels.map(model => ({
    value: model.id,
    label: labelOf(model),
    disabled: usesRole && !acceptsVideoReference(model.capabilities),
  }))
  const shapes = VIDEO_RATIO_OPTIONS.filter(({ value }) => ratios === null || ratios.has(value))

  return (
    <StudioGroup title={t('整组参数')}>
      {isModelGone && (
        <p className="qc-error" role="alert">
          {t('上次的模型已不可用，请重新选择视频模型后续拍')}
        </p>
      )}
      <Select
        aria-label={t('选择视频模型')}
        options={isModelGone ? [{ value: '', label: t('请选择视频模型') }, ...models] : models}
        value={model?.id ?? ''}
        disabled={isShooting}
        onChange={modelId => factory.set({ modelId })}
      />
      <div className="qc-fac-pair">
        <SecondsField
          seconds={seconds}
          rules={secondsRules}
          disabled={isShooting}
          onChange={next => factory.set({ seconds: next })}
        />
        <Field label={t('画幅比例')}>
          <Select
            options={shapes.map(({ value, label }) => ({ value: value ?? AUTO, label: t(label) }))}
            value={ratio ?? AUTO}
            disabled={isShooting}
            onChange={value => factory.set({ ratio: value === AUTO ? null : value })}
          />
        </Field>
      </div>
      {fixedAudio === null ? (
        <Checkbox
          checked={generateAudio}
          disabled={isShooting}
          onChange={isOn => factory.set({ generateAudio: isOn })}
        >
          {t('生成音频')}
        </Checkbox>
      ) : (
        <p className="qc-hint">{t(fixedAudio ? '该档成片自带音频' : '该档成片为无声视频')}</p>
      )}
      <RoleImage factory={factory} plan={plan} />
    </StudioGroup>
  )
}

interface SecondsFieldProps {
  readonly seconds: number
  readonly rules: VideoSecondsRules
  readonly disabled: boolean
  readonly onChange: (seconds: number) => void
}

/** Leaves the digits alone while they are typed: on the way to 12 stands a 1. */
function SecondsField({ seconds, rules, disabled, onChange }: SecondsFieldProps) {
  const { t } = useI18n()
  const [text, setText] = useState(String(seconds))
  const [shown, setShown] = useState(seconds)
  if (shown !== seconds) {
    setShown(seconds)
    setText(String(seconds))
  }
  const { minSeconds, maxSeconds, step, allowedSeconds } = rules
  const type = (typed: string) => {
    setText(typed)
    const value = Number(typed)
    if (clampVideoSeconds(value, rules) === value) onChange(value)
  }
  const settle = ({ currentTarget }: FocusEvent<HTMLInputElement>) => {
    // Some browsers take letters, and then tell no digits either: the last good length stays. An emptied box
    // counts as 0, and so becomes the shortest length.
    const typed = currentTarget.validity.badInput ? seconds : Number(text)
    const settled = clampVideoSeconds(typed, rules)
    setText(String(settled))
    onChange(settled)
  }
  return (
    <Field
      label={t('每镜秒数')}
      hint={allowedSeconds && t('仅 {list} 秒', { list: allowedSeconds.join('/') })}
    >
      <TextInput
        type="number"
        inputMode="numeric"
        min={minSeconds}
        max={maxSeconds}
        step={step}
        title={
          allowedSeconds ? t('该档时长仅支持 {list} 秒', { list: allowedSeconds.join(' / ') }) : undefined
        }
        value={text}
        disabled={disabled}
        onChange={type}
        onBlur={settle}
      />
    </Field>
  )
}
