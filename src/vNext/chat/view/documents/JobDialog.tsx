import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatGroupedNumber } from '../../../shell/kit/format'
import { Button, Dialog, Field, TextArea } from '../../../shell/kit/ui'
import { useChatSnapshot } from '../../state/chatState'
import type { JobDraft } from '../../state/docDraft'
import type { DocDesk } from './docDesk'

/** The texts are text keys. */
const MODES = {
  inplace: {
    title: '保留原样式修改',
    hint: '只改文字，保留原文档的版式、字体与图片；Excel 只能改文字单元格（数字与公式不动），PPT 不增删页。',
  },
  rewrite: {
    title: '分段修改整篇',
    hint: '整篇按段依次修改后拼合成完整文件，适合长文档。',
  },
} as const

interface JobDialogProps {
  readonly desk: DocDesk
  readonly draft: JobDraft | null
  readonly onClose: () => void
}

/** What the server should do with a document. */
export function JobDialog({ desk, draft, onClose }: JobDialogProps) {
  const { t } = useI18n()
  const chat = useChatSnapshot()
  const [instruction, setInstruction] = useState('')
  const [shown, setShown] = useState<JobDraft | null>(null)
  if (draft !== shown) {
    setShown(draft)
    if (draft) setInstruction(desk.wishFor(draft))
  }
  const { title, hint } = MODES[draft?.mode ?? 'inplace']

  const start = () => {
    if (!draft) return
    const { activeModelId, activeGroupId } = chat()
    const isStarted = desk.start({
      ...draft,
      instruction,
      model: activeModelId ?? '',
      group: activeGroupId,
    })
    if (isStarted) onClose()
  }
  return (
    <Dialog
      open={draft !== null}
      onClose={onClose}
      title={t(title)}
      footer={
        <>
          <Button small variant="ghost" onClick={onClose}>
            {t('取消')}
          </Button>
          <Button small variant="primary" disabled={!instruction.trim()} onClick={start}>
            {t('开始修改')}
          </Button>
        </>
      }
    >
      <div className="qc-stack">
        {draft && <FileLine {...draft} />}
        <Field label={t('修改要求')} hint={`${t(hint)}${t('处理需要一些时间，任务进行中请勿重复发起。')}`}>
          <TextArea
            rows={4}
            value={instruction}
            onChange={setInstruction}
            placeholder={t('想怎么改？例如：错别字全部改正、语气改正式')}
          />
        </Field>
      </div>
    </Dialog>
  )
}

function FileLine({ source: { name, chars, otherFiles } }: JobDraft) {
  const { t } = useI18n()
  return (
    <p className="qc-hint">
      {t('文件：{name}', { name })}
      {chars > 0 && t('（约 {n} 字）', { n: formatGroupedNumber(chars) })}
      {otherFiles > 0 && t('\u3000本次只改这一个，同条消息里的另外 {n} 个文件不动', { n: otherFiles })}
    </p>
  )
}
