import { X } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IconButton } from '../../shell/kit/ui'
import { FileChip } from '../attachments/FileChip'
import { useChat, useChatActions } from '../state/chatState'
import { useComposer, useComposerState } from './composerContext'
import type { RetryDraft } from './composerState'

/** Shown while a failed question is being asked again, with the attachments that it keeps. */
export function RetryNote() {
  const { t } = useI18n()
  const composer = useComposer()
  const { reload } = useChatActions()
  const retryDraft = useComposerState(state => state.retryDraft)
  const isSending = useComposerState(state => state.handingOver)
  const isIdle = useChat(state => state.phase === 'idle')
  if (!retryDraft) return null
  const { images, files } = retryDraft
  const keep = (change: Partial<RetryDraft>) =>
    composer.store.setState({ retryDraft: { ...retryDraft, ...change } })
  return (
    <>
      <div className="qc-composer-note" role="status">
        {t('正在恢复失败提问：保留的附件将继续使用，可移除后重新选择。')}
        <button type="button" disabled={isSending || !isIdle} onClick={reload}>
          {t('刷新对话')}
        </button>
        <button type="button" disabled={isSending} onClick={composer.dropRetry}>
          {t('取消恢复')}
        </button>
      </div>
      {images.length > 0 && (
        <ul className="qc-strip" aria-label={t('保留的图片')}>
          {images.map(({ index }) => (
            <li key={index} className="qc-keptimage">
              {t('原图片 {n}', { n: index + 1 })}
              <IconButton
                label={t('移除原图片 {n}', { n: index + 1 })}
                small
                disabled={isSending}
                onClick={() => keep({ images: images.filter(image => image.index !== index) })}
              >
                <X size={15} className="qc-icon" />
              </IconButton>
            </li>
          ))}
        </ul>
      )}
      {files.length > 0 && (
        <ul className="qc-strip" aria-label={t('保留的文件与链接')}>
          {files.map(({ item, index }) => (
            <li key={index}>
              <FileChip
                file={item}
                disabled={isSending}
                onRemove={() => keep({ files: files.filter(file => file.index !== index) })}
              />
            </li>
          ))}
        </ul>
      )}
    </>
  )
}
