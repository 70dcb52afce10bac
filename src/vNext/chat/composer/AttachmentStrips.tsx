import { X } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Spinner } from '../../shell/kit/ui'
import { FileChip } from '../attachments/FileChip'
import { useComposer, useComposerState } from './composerContext'

/** What the next message takes along, and what is still being read. */
export function AttachmentStrips() {
  return (
    <>
      <ImageStrip />
      <DocStrip />
    </>
  )
}

function ImageStrip() {
  const { t } = useI18n()
  const { store } = useComposer()
  const images = useComposerState(state => state.attachments)
  const pending = useComposerState(state => state.pendingImages)
  const isSending = useComposerState(state => state.handingOver)
  if (images.length + pending === 0) return null
  const remove = (id: string) =>
    store.setState(({ attachments }) => ({ attachments: attachments.filter(image => image.id !== id) }))
  return (
    <ul className="qc-strip" aria-label={t('待发送图片')}>
      {images.map(({ id, dataUrl }, index) => (
        <li key={id} className="qc-thumb">
          <img src={dataUrl} alt={t('待发送图片 {n}', { n: index + 1 })} />
          <button
            type="button"
            aria-label={t('移除图片 {n}', { n: index + 1 })}
            disabled={isSending}
            onClick={() => remove(id)}
          >
            <X size={13} className="qc-icon" />
          </button>
        </li>
      ))}
      {Array.from({ length: pending }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the tiles are all alike
        <li key={index} className="qc-thumb" role="img" aria-label={t('图片处理中')}>
          <Spinner size={18} />
        </li>
      ))}
    </ul>
  )
}

function DocStrip() {
  const { t } = useI18n()
  const { store } = useComposer()
  const docs = useComposerState(state => state.docs)
  const pending = useComposerState(state => state.pendingDocs)
  const isSending = useComposerState(state => state.handingOver)
  if (docs.length + pending === 0) return null
  const remove = (id: string) => store.setState(state => ({ docs: state.docs.filter(doc => doc.id !== id) }))
  return (
    <ul className="qc-strip" aria-label={t('待发送文件与链接')}>
      {docs.map(doc => (
        <li key={doc.id}>
          <FileChip file={doc} disabled={isSending} onRemove={() => remove(doc.id)} />
        </li>
      ))}
      {Array.from({ length: pending }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the tiles are all alike
        <li key={index} className="qc-filechip" aria-label={t('读取中')}>
          <Spinner size={16} />
          {t('读取中…')}
        </li>
      ))}
    </ul>
  )
}
