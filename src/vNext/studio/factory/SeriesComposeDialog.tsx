import { Film } from 'lucide-react'
import { useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { ComposeInput } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { createSubmissionKey } from '../../shell/kit/data/submissionKey'
import { useAction } from '../../shell/kit/data/useAction'
import { Checkbox, FieldError, Select, Sheet, TextInput, useToast } from '../../shell/kit/ui'
import { PricedButton } from '../shared/PricedButton'
import { composeInput, dubCharCount, dubCost, dubOfOrder, linesOfShots, type ShotLines } from './composeInput'
import type { SeriesComposeDialogProps } from './factoryProps'
import { MAX_SHOT_LINE_CHARS } from './shotLine'
import './compose.css'

/** Joins the shots of a series into one film, with a voice if the user wants one. */
export function SeriesComposeDialog(props: SeriesComposeDialogProps) {
  const { open } = props
  // The studio forgets the series at once; the sheet leaves with what it last showed.
  const last = useRef(props)
  useLayoutEffect(() => {
    if (open) last.current = props
  })
  return <ComposeSheet {...(open ? props : last.current)} open={open} />
}

function ComposeSheet({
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
  const [written, setWritten] = useState<ShotLines>({})
  const [modelId, setModelId] = useState('')

  const userId = useSession().user?.id ?? ''
  const seriesId = series?.id ?? ''
  // Outlives the sheet: an order whose answer was lost may be paid for, and finds its film when sent again.
  const order = useMemo(
    () => createSubmissionKey(`qc.vnext.factory.film.${userId}.${seriesId}`, 'vcompose'),
    [userId, seriesId],
  )

  // Every opening starts afresh, or where an order was left whose answer never came.
  const openedFor = open ? (series?.id ?? null) : null
  const [startedFor, setStartedFor] = useState<string | null>(null)
  if (startedFor !== openedFor) {
    setStartedFor(openedFor)
    if (openedFor !== null) {
      const dub = dubOfOrder(order.unanswered())
      setIsDubbed(dub !== null)
      setWritten(dub?.lines ?? {})
      if (dub) setModelId(dub.model)
    }
  }

  const lines = linesOfShots(shotTasks, written, suggestedLines)
  const isRewritten = isDubbed && shotTasks.some(({ id }) => lines[id] !== (suggestedLines[id] ?? ''))
  const voice = ttsModels.find(({ id }) => id === modelId) ?? ttsModels[0] ?? null
  const charCount = isDubbed ? dubCharCount(lines) : 0
  const compose = useAction({
    send: async (body: ComposeInput) => {
      const payload = JSON.stringify(body)
      const { task, wallet } = await api.videos.compose(seriesId, body, order.keyFor(payload))
      order.forget(payload)
      onWallet(wallet)
      onSubmitted(task)
      toast(t('合成已提交，完成后成片会出现在成片页'))
    },
    onDone: onClose,
    scope: openedFor,
    inline: true,
    isRepeatable: true,
    onFail: ({ code }) => code === 'ABORTED',
  })
  const isReady = series !== null && shotTasks.length >= 2 && (!isDubbed || (charCount > 0 && voice !== null))
  const submit = () => {
    if (!isReady) return
    compose.run(composeInput(shotTasks, isDubbed && voice ? { model: voice.id, lines } : null))
  }

  return (
    <Sheet
      open={open}
      title={series ? t('合成《{title}》', { title: series.title }) : t('合成成片')}
      footnote={
        <PricedButton
          cost={dubCost(charCount, voice)}
          busy={compose.busy}
          disabled={!isReady}
          onClick={submit}
        >
          <Film size={17} className="qc-icon" />
          {t('合成成片')}
        </PricedButton>
      }
      dirty={isRewritten && !compose.busy}
      onClose={onClose}
    >
      <div className="qc-fac-film">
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
                    onChange={line => setWritten(known => ({ ...known, [id]: line }))}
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
          <div className="qc-fac-film-voice">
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
