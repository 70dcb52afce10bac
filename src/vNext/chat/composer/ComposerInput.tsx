import { type ClipboardEvent, type KeyboardEvent, useLayoutEffect } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { isComposing } from '../../shell/kit/ui'
import { type Stage, useChatPageState } from '../state/chatPage'
import { useChat } from '../state/chatState'
import { addImageFiles } from './attach'
import { useComposer, useComposerState } from './composerContext'
import { fitComposerHeight } from './fitComposerHeight'
import { useReadyCursor } from './useReadyCursor'

const PLACEHOLDERS = {
  chat: '输入消息',
  tavern: '接着说…',
  script: '不选选项，自己说…',
} as const satisfies Record<Stage, string>

/** The only part of the page that a key press renders. */
export function ComposerInput({ disabled }: { disabled: boolean }) {
  const { t } = useI18n()
  const composer = useComposer()
  const draft = useComposerState(state => state.draft)
  const isSending = useComposerState(state => state.handingOver)
  const isCompacting = useChat(state => state.compacting)
  const isIdle = useChat(state => state.phase === 'idle')
  const stage = useChatPageState(page => page.stage)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the height follows the text, whoever wrote it
  useLayoutEffect(() => {
    if (composer.textBox) fitComposerHeight(composer.textBox)
  }, [composer, draft])
  useReadyCursor(composer, disabled)

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || isComposing(event)) return
    event.preventDefault()
    void composer.submit(composer.store.getState().draft)
  }
  const onPaste = (event: ClipboardEvent) => {
    const images = [...event.clipboardData.files].filter(({ type }) => type.startsWith('image/'))
    const lines = event.clipboardData.getData('text/plain').split(/[\r\n]+/)
    // Office programs put a picture of the text beside the text itself; a Mac, the name of a copied file.
    const hasText = lines.some(line => line && !images.some(({ name }) => name === line))
    if (images.length === 0 || hasText) return
    event.preventDefault()
    if (stage === 'chat' && !isSending) void addImageFiles(composer, images)
  }
  const placeholder = isCompacting ? '正在压缩上下文…' : isIdle ? PLACEHOLDERS[stage] : '正在回答…'
  return (
    <textarea
      ref={box => {
        composer.textBox = box
      }}
      className="qc-composer-input"
      rows={1}
      enterKeyHint="send"
      value={draft}
      onChange={event => composer.setDraft(event.target.value)}
      onKeyDown={onKeyDown}
      onPaste={onPaste}
      disabled={disabled}
      readOnly={isSending}
      aria-label={t('消息输入框')}
      placeholder={t(placeholder)}
    />
  )
}
