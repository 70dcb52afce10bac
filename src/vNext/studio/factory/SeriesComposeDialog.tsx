import { Film } from 'lucide-react'
import { useState } from 'react'
import type { ComposeInput } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/data/useAction'
import { BusyButton, Checkbox, FieldError, Select, Sheet, TextInput, useToast } from '../../shell/ui'
import type { SeriesComposeDialogProps } from '../videos/factoryParts'
import { composeInput, dubCharCount, type ShotLines, suggestShotLines } from './composeInput'
import { MAX_SHOT_LINE_CHARS } from './shotLine'
import './compose.css'

/** Joins the shots of a series into one film, with a voice if the user wants one. */
export function SeriesComposeDialog({
  open,
  series,
  shotTasks,
  suggestedLines,
  ttsModels,
  onClose,
  onWallet,
  onSubmitted,
}: SeriesComposeDialogProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [isDubbed, setIsDubbed] = useState(false)
  const [lines, setLines] = useState<ShotLines>({})
  const [modelId, setModelId] = useState('')

  // Every opening starts afresh.
  const openedFor = open ? (series?.id ?? null) : null
  const [startedFor, setStartedFor] = useState<string | null>(null)
  if (startedFor !== openedFor) {
    setStartedFor(openedFor)
    if (openedFor !== null) {
      setIsDubbed(false)
      setLines(suggestShotLines(shotTasks, suggestedLines))
    }
  }

  const isRewritten = isDubbed && shotTasks.some(({ id }) => (lines[id] ?? '') !== (suggestedLines[id] ?? ''))
  const voice = ttsModels.find(({ id }) => id === modelId) ?? ttsModels[0] ?? null
  const charCount = isDubbed ? dubCharCount(lines) : 0
  const compose = useAction({
    send: async ({ seriesId, ...body }: ComposeInput & { seriesId: string }, key) => {
      const { task, wallet } = await api.videos.compose(seriesId, body, key)
      onWallet(wallet)
      onSubmitted(task)
      toast(t('合成已提交，完成后成片会出现在成片页'))
    },
    onDone: onClose,
    key: { name: 'vcompose', life: 'unchanged' },
    scope: openedFor,
    inline: true,
    onFail: ({ code }) => code === 'ABORTED',
  })
  const isReady = series !== null && shotTasks.length >= 2 && (!isDubbed || (charCount > 0 && voice !== null))
  const submit = () => {
    if (!series || !isReady) return
    const body = composeInput(shotTasks, isDubbed && voice ? { model: voice.id, lines } : null)
    compose.run({ seriesId: series.id, ...body })
  }

  return (
    <Sheet
      open={open}
      title={series ? t('合成《{title}》', { title: series.title }) : t('合成成片')}
      footnote={
        <BusyButton block variant="primary" busy={compose.busy} disabled={!isReady} onClick={submit}>
          <Film size={17} className="qc-icon" />
          {t('合成成片')}
        </BusyButton>
      }
      dirty={isRewritten && !compose.busy}
      onClose={onClose}
    >
      <div className="fac-film">
        <p className="qc-hint">
          {t('把 {n} 个镜头按顺序拼成一条完整短片，拼接免费', { n: shotTasks.length })}
        </p>
        <ol>
          {shotTasks.map(({ id, shotIndex, prompt }, position) => {
            const lineHint = t('第 {n} 镜台词（留空则保留该镜原声）', { n: position + 1 })
            return (
              <li key={id}>
                <p title={prompt}>
                  <b>{t('第 {n} 镜', { n: shotIndex + 1 })}</b> · {prompt}
                </p>
                {isDubbed && (
                  <TextInput
                    aria-label={lineHint}
                    placeholder={lineHint}
                    maxLength={MAX_SHOT_LINE_CHARS}
                    value={lines[id] ?? ''}
                    disabled={compose.busy}
                    onChange={line => setLines(known => ({ ...known, [id]: line }))}
                  />
                )}
              </li>
            )
          })}
        </ol>
        {ttsModels.length > 0 && (
          <Checkbox checked={isDubbed} disabled={compose.busy} onChange={setIsDubbed}>
            {t('配音（配音的镜头原声会被替换）')}
          </Checkbox>
        )}
        {isDubbed && voice && (
          <div className="fac-film-voice">
            <Select
              aria-label={t('配音模型')}
              options={ttsModels.map(({ id, displayName }) => ({ value: id, label: displayName }))}
              value={voice.id}
              disabled={compose.busy}
              onChange={setModelId}
            />
            <small>{t('台词共 {n} 字', { n: charCount })}</small>
          </div>
        )}
        {compose.error && <FieldError>{compose.error.message}</FieldError>}
      </div>
    </Sheet>
  )
}
