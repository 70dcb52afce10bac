import { Download } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { saveOrShareFile } from '../../shell/kit/device/saveOrShareFile'
import { reportSave } from '../../shell/kit/device/saveOutcome'
import {
  Banner,
  Button,
  Card,
  CopyButton,
  Field,
  PasswordInput,
  TextInput,
  useToast,
} from '../../shell/kit/ui'
import { buildErasureReceiptText, erasureReceiptFile, type HeldReceipt } from './erasureReceipt'

interface ErasureReceiptCardProps {
  readonly receipt: HeldReceipt
  readonly isSaved: boolean
  readonly onSaved: () => void
}

/** The only sight of the receipt: it has to be taken away from here. */
export function ErasureReceiptCard({ receipt, isSaved, onSaved }: ErasureReceiptCardProps) {
  const { t } = useI18n()
  const toast = useToast()
  const card = useRef<HTMLElement>(null)
  // On a phone the form that brought it stands a screen further down.
  useEffect(() => card.current?.focus(), [])
  const download = async () => {
    const { blob, name } = erasureReceiptFile(receipt)
    const isKept = await reportSave(toast, saveOrShareFile(blob, name), t('回执导出失败，请重试'))
    if (isKept) onSaved()
  }
  return (
    <Card ref={card} tabIndex={-1} title={t('请现在保存注销回执')} aria-label={t('保存注销回执')}>
      <div className="qc-erasure-receipt">
        <p className="qc-hint">
          {t('回执密钥只在本次提交后显示。注销后无法登录，请保存编号和密钥以查询最终结果。')}
        </p>
        <Field label={t('申请编号')}>
          <TextInput readOnly value={receipt.requestId} onChange={() => {}} />
        </Field>
        <Field label={t('回执密钥')}>
          <PasswordInput readOnly autoComplete="off" value={receipt.token} onChange={() => {}} />
        </Field>
        <div className="qc-erasure-do">
          <CopyButton
            variant="ghost"
            label="复制回执"
            failed="复制失败，请下载回执"
            text={() => buildErasureReceiptText(receipt)}
            onCopied={onSaved}
          />
          <Button variant="primary" onClick={download}>
            <Download size={15} className="qc-icon" />
            {t('下载回执')}
          </Button>
        </div>
        {isSaved && <Banner tone="ok">{t('回执已复制或导出。请确认已保存在可找回的位置。')}</Banner>}
      </div>
    </Card>
  )
}
