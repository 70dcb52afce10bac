import { useMemo } from 'react'
import type { ChatItem } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useToast } from '../../../shell/kit/ui'
import type { DocActions } from '../../message/DocumentButtons'
import { DOC_REWRITE_THRESHOLD_CHARS } from '../../rules/chatDefaults'
import { useChatPage } from '../../state/chatPage'
import type { DocExportKind } from '../../state/docDraft'
import { answerKey } from './docDesk'
import { docSourceOf } from './docSource'
import { useDocDesk, useDocDeskState } from './useDocDesk'

const SAVE_LABELS = {
  docx: '将回答存为 Word',
  pptx: '将回答存为 PPT',
  xlsx: '将回答存为 Excel',
} as const satisfies Record<DocExportKind, string>

/** The document buttons of an answer; none without a document in its question. */
export function useDocActions(answer: ChatItem, question: ChatItem | null): DocActions | undefined {
  const { t } = useI18n()
  const toast = useToast()
  const page = useChatPage()
  const desk = useDocDesk()
  const key = answerKey(answer)
  const source = useMemo(() => docSourceOf(answer, question), [answer, question])
  const running = useDocDeskState(({ job }) => (source && job?.msgId === key ? job : null))
  const hasJob = useDocDeskState(({ job }) => source !== null && job !== null)
  const hasResult = useDocDeskState(({ pendingResults }) => source !== null && !!pendingResults[key])
  const isExporting = useDocDeskState(({ exportBusy }) => source !== null && exportBusy !== null)

  return useMemo(() => {
    if (!source) return undefined
    const open = (mode: 'inplace' | 'rewrite') => {
      if (desk.store.getState().job) toast(t('已有正在进行的文档任务，请等它完成'))
      else page.set({ docDraft: { msgId: key, source, mode } })
    }
    const isLong = source.chars > DOC_REWRITE_THRESHOLD_CHARS && source.docFileId !== undefined
    const primary = hasResult
      ? { label: '重新下载修改后的文件', press: () => void desk.saveAgain(key) }
      : isLong
        ? { label: '分段修改整篇并下载', press: () => open('rewrite') }
        : {
            label: SAVE_LABELS[source.exportKind],
            press: () => void desk.saveLikeSource(source, answer.content),
          }
    return {
      primaryLabel: t(primary.label),
      onPrimary: primary.press,
      canInplace: source.canInplace && !hasResult,
      onInplace: () => open('inplace'),
      busy: isExporting || (hasJob && (hasResult || isLong)),
      taskBusy: isExporting || hasJob,
      running,
    }
  }, [key, answer.content, source, running, hasJob, hasResult, isExporting, desk, page, toast, t])
}
