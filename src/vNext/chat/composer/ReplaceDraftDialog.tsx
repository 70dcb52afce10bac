import { useI18n } from '../../core/i18n/LanguageProvider'
import { ConfirmDialog } from '../../shell/kit/ui'
import { useComposer, useComposerState } from './composerContext'

export function ReplaceDraftDialog() {
  const { t } = useI18n()
  const composer = useComposer()
  const isAsking = useComposerState(state => state.replacement !== null)
  return (
    <ConfirmDialog
      open={isAsking}
      title={t('替换当前草稿')}
      message={t('输入框已有未发送的内容。用这条失败提问和它的附件替换当前草稿？')}
      confirmText="恢复到输入框"
      onConfirm={composer.confirmReplacement}
      onCancel={composer.cancelReplacement}
    />
  )
}
