import { useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { deviceStorage } from '../../core/storage/safe'
import { Button, Dialog } from '../kit/ui'

const MINOR_NOTICE_ACK_KEY = 'qc.vnext.minor-notice-ack.v1'

// Holds where storage is refused: signing in builds the page anew, and must not ask again.
let isAckedOnThisPage = false

export const isMinorNoticeAcked = (): boolean =>
  isAckedOnThisPage || deviceStorage.get(MINOR_NOTICE_ACK_KEY) !== null

function ackMinorNotice(): void {
  isAckedOnThisPage = true
  deviceStorage.set(MINOR_NOTICE_ACK_KEY, new Date().toISOString())
}

interface MinorProtectionNoticeProps {
  readonly onAcked: () => void
  /** Closed without an answer: gone for now. */
  readonly onClosed: () => void
}

/** Shown once on each device. Closed any other way than by its button, it returns at the next start. */
export function MinorProtectionNotice({ onAcked, onClosed }: MinorProtectionNoticeProps) {
  const { t } = useI18n()
  const [open, setOpen] = useState(true)
  const close = () => {
    setOpen(false)
    onClosed()
  }
  const acknowledge = () => {
    ackMinorNotice()
    onAcked()
  }
  return (
    <Dialog
      open={open}
      onClose={close}
      title={t('未成年人保护提醒')}
      width={420}
      footer={
        <Button variant="primary" block onClick={acknowledge}>
          {t('我知道了')}
        </Button>
      }
    >
      <p>
        {t(
          '栖川是面向成年人的 AI 工具。若你未满 18 周岁，请在监护人陪同下使用，并与监护人共同约定使用时间。',
        )}
      </p>
      <p>
        {t('平台不面向未成年人提供充值服务。如发生未成年人误充值，请到「我的 → 反馈与建议」联系我们处理。')}
      </p>
    </Dialog>
  )
}
