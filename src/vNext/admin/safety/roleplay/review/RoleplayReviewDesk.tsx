import { Check, CircleX, RefreshCw } from 'lucide-react'
import { type KeyboardEvent, useRef } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { BusyButton, Button, Skeleton, StateBlock, TextArea } from '../../../../shell/kit/ui'
import { AdminLoaded } from '../../../frame/AdminPage'
import { ReviewCoverRow } from './ReviewCoverRow'
import { ReviewRequest } from './ReviewRequest'
import './review.css'
import { useReviewDesk } from './useReviewDesk'
import { useReviewKeys } from './useReviewKeys'

interface RoleplayReviewDeskProps {
  /** The name under which the page remembers which request is read. */
  readonly keep: string
  readonly onSettled: () => void
}

/** What users want published, one script after another. */
export function RoleplayReviewDesk({ keep, onSettled }: RoleplayReviewDeskProps) {
  const { t } = useI18n()
  const sheet = useRef<HTMLDivElement>(null)
  const noteField = useRef<HTMLTextAreaElement>(null)
  const refuseButton = useRef<HTMLButtonElement>(null)
  /** Its rejection waits for the note. */
  const refusedId = useRef('')
  const desk = useReviewDesk({
    keep,
    onSettled,
    onNoteMissing(requestId) {
      refusedId.current = requestId
      noteField.current?.focus()
    },
    onNext() {
      // It is read from its beginning, and the keys scroll it. Whoever is writing goes on writing: beside the
      // field, their letters would be commands.
      if (document.activeElement !== noteField.current) sheet.current?.focus({ preventScroll: true })
      // What a key or the wheel has set going moves on for a moment, and would carry the new script with it. Only
      // a smooth scroll takes its place; the second one then is there at once.
      sheet.current?.scrollIntoView?.({ block: 'start', behavior: 'smooth' })
      sheet.current?.scrollIntoView?.({ block: 'start', behavior: 'instant' })
    },
  })
  const { read, queue, index, current, isBusy } = desk
  useReviewKeys({ a: desk.approve, r: desk.reject })
  /** Tab leads on to what the note is written for, and not to the button that publishes the script. */
  const onNoteKey = (event: KeyboardEvent) => {
    if (event.key !== 'Tab' || event.shiftKey || refusedId.current !== current?.id) return
    event.preventDefault()
    refuseButton.current?.focus()
  }

  const noteHint = t('批注（驳回必填；通过可留空）——写清楚该改哪里')
  return (
    <AdminLoaded state={read} skeleton={<Skeleton height={420} radius={16} />}>
      {() =>
        current ? (
          <>
            <div className="qc-review-where">
              <b>{t('第 {i} / {n} 条', { i: index + 1, n: queue.length })}</b>
              <span>{t('快捷键：A 通过 · R 驳回')}</span>
              <BusyButton small busy={read.status === 'loading'} busyText={t('刷新')} onClick={desk.refresh}>
                <RefreshCw size={14} className="qc-icon" />
                {t('刷新')}
              </BusyButton>
            </div>
            <div ref={sheet} className="qc-review-desk" tabIndex={-1}>
              <ReviewRequest request={current} />
              <aside className="qc-card qc-review-verdict">
                {current.coverUrl && current.content && (
                  <ReviewCoverRow
                    cardId={current.content.id}
                    url={current.coverUrl}
                    review={current.review}
                  />
                )}
                <TextArea
                  ref={noteField}
                  rows={2}
                  aria-label={noteHint}
                  placeholder={noteHint}
                  value={desk.note}
                  onChange={desk.setNote}
                  onKeyDown={onNoteKey}
                />
                <Button variant="primary" disabled={isBusy} onClick={desk.approve}>
                  <Check size={16} className="qc-icon" />
                  {t('通过并上架')}
                  <kbd>{t('（{note}）', { note: 'A' })}</kbd>
                </Button>
                <Button
                  ref={refuseButton}
                  className="qc-review-refuse"
                  disabled={isBusy}
                  onClick={desk.reject}
                >
                  <CircleX size={16} className="qc-icon" />
                  {t('驳回（留仅自用）')}
                  <kbd>{t('（{note}）', { note: 'R' })}</kbd>
                </Button>
                {queue.length > 1 && (
                  <Button variant="text" disabled={isBusy} onClick={desk.skip}>
                    {t('跳过这条')}
                  </Button>
                )}
              </aside>
            </div>
          </>
        ) : (
          <StateBlock title={t('复核队列清空了')} hint={t('新的上架申请会出现在这里')} />
        )
      }
    </AdminLoaded>
  )
}
