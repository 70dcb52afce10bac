import { Check, Mic, Plus, X } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { useI18n } from '../../core/i18n/LanguageProvider'
import {
  Button,
  Chip,
  classes,
  FieldError,
  IconButton,
  prefersReducedMotion,
  Spinner,
} from '../../shell/kit/ui'
import { type Factory, mayAddShot } from './createFactory'
import type { FactoryShot } from './factoryState'
import { hasStoredRequest, MAX_SERIES_SHOTS } from './seriesPlan'
import { MAX_SHOT_LINE_CHARS } from './shotLine'
import { useStoryboardGuard } from './useStoryboardGuard'

interface ShotListProps {
  readonly factory: Factory
  /** The storyboard was written while the page was open. */
  readonly isNew: boolean
}

/** The storyboard, open to changes where nothing has been sent. */
export function ShotList({ factory, isNew }: ShotListProps) {
  const { t } = useI18n()
  const state = useStore(factory.store)
  const { seriesId, title, characterCard, shots, isShooting } = state
  const { ask, question } = useStoryboardGuard(shots)
  const heading = useRef<HTMLDivElement>(null)
  // What was waited for shows itself.
  useEffect(() => {
    if (!isNew || seriesId === null) return
    heading.current?.scrollIntoView?.({
      block: 'nearest',
      behavior: prefersReducedMotion() ? 'auto' : 'smooth',
    })
  }, [isNew, seriesId])

  const list = useRef<HTMLOListElement>(null)
  const wasShooting = useRef(isShooting)
  // What stopped the run stands beside its shot, and the button that began it far below.
  useEffect(() => {
    const hasEnded = wasShooting.current && !isShooting
    wasShooting.current = isShooting
    if (hasEnded) list.current?.querySelector('[role=alert]')?.scrollIntoView?.({ block: 'center' })
  }, [isShooting])
  return (
    <>
      <div ref={heading} className="qc-fac-title">
        <h2>{t('《{title}》的分镜', { title })}</h2>
        <Button
          small
          variant="ghost"
          disabled={isShooting || hasStoredRequest(state)}
          onClick={() => ask(factory.leaveSeries)}
        >
          {t('换个故事')}
        </Button>
      </div>
      {characterCard && (
        <p className="qc-fac-cast">
          <b>{t('角色卡：')}</b>
          {characterCard}
        </p>
      )}
      <ol ref={list} className="qc-fac-shots" aria-label={t('分镜列表')}>
        {shots.map(shot => (
          <ShotItem key={shot.uid} shot={shot} isShooting={isShooting} factory={factory} />
        ))}
      </ol>
      {shots.length < MAX_SERIES_SHOTS && (
        <button
          type="button"
          className="qc-choice qc-fac-more"
          disabled={isShooting || !mayAddShot(shots)}
          onClick={factory.addShot}
        >
          <Plus size={15} className="qc-icon" />
          {t('加一镜')}
        </button>
      )}
      {question}
    </>
  )
}

interface ShotItemProps {
  readonly shot: FactoryShot
  readonly isShooting: boolean
  readonly factory: Factory
}

function ShotItem({ shot, isShooting, factory }: ShotItemProps) {
  const { t } = useI18n()
  const { uid, shotIndex, prompt, line, state, error } = shot
  const isLocked = state === 'accepted' || state === 'submitting'
  const name = t('第 {n} 镜', { n: shotIndex + 1 })
  const lineHint = t('台词/旁白（配音用，可留空）')
  return (
    <li className={classes('qc-fac-shot', isLocked && 'is-locked')}>
      <header>
        <b>{name}</b>
        <ShotBadge state={state} isShooting={isShooting} />
        {!isLocked && (
          <IconButton
            small
            label={t('删除这一镜')}
            disabled={isShooting}
            onClick={() => factory.removeShot(uid)}
          >
            <X size={16} className="qc-icon" />
          </IconButton>
        )}
      </header>
      <div className="qc-fac-scene">
        <textarea
          rows={2}
          aria-label={name}
          placeholder={t('这一镜拍什么：把角色外貌关键词也写进来（可参考角色卡）')}
          value={prompt}
          disabled={isLocked || isShooting}
          onChange={event => factory.editShot(uid, { prompt: event.target.value })}
        />
        <label>
          <Mic size={15} className="qc-icon" />
          <input
            aria-label={`${name} · ${lineHint}`}
            maxLength={MAX_SHOT_LINE_CHARS}
            placeholder={lineHint}
            value={line}
            disabled={isLocked || isShooting}
            onChange={event => factory.editShot(uid, { line: event.target.value })}
          />
        </label>
      </div>
      {error && <FieldError>{error}</FieldError>}
    </li>
  )
}

function ShotBadge({ state, isShooting }: Pick<FactoryShot, 'state'> & { isShooting: boolean }) {
  const { t } = useI18n()
  if (state === 'accepted') {
    return (
      <Chip>
        <Check size={12} className="qc-icon" />
        {t('已提交')}
      </Chip>
    )
  }
  if (state === 'submitting') {
    return isShooting ? <Spinner size={14} /> : <Chip tone="warn">{t('提交结果待确认，续拍时确认')}</Chip>
  }
  return state === 'skipped' ? <Chip tone="neutral">{t('未提交')}</Chip> : null
}
