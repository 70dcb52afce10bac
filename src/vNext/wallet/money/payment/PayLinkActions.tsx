import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, CopyButton, useToast } from '../../../shell/kit/ui'
import { openPayUrl, payPageFailure } from '../../recharge/payWindow'
import './orderNo.css'

interface PayLinkActionsProps {
  readonly orderNo: string
  readonly payUrl: string
  /** The payment page is not open: opening it is what to do next. */
  readonly highlightPay?: boolean
  readonly onOpenResult: (opened: boolean) => void
}

/** What can be done about an order that is not paid yet. */
export function PayLinkActions({ orderNo, payUrl, highlightPay, onOpenResult }: PayLinkActionsProps) {
  const { t } = useI18n()
  const toast = useToast()
  const reopen = () => {
    const tell = (opened: boolean) => {
      onOpenResult(opened)
      if (!opened) toast(t(payPageFailure()))
    }
    tell(openPayUrl(payUrl, null, () => tell(false)))
  }
  return (
    <>
      <Button small variant={highlightPay ? 'primary' : 'plain'} onClick={reopen}>
        {t('重新打开支付页')}
      </Button>
      <CopyOrderNo orderNo={orderNo} />
    </>
  )
}

export function CopyOrderNo({ orderNo }: { readonly orderNo: string }) {
  const { t } = useI18n()
  const toast = useToast()
  return (
    <CopyButton
      small
      text={orderNo}
      label="复制订单号"
      copiedLabel="复制订单号"
      failed="复制失败，请手动选中订单号"
      onCopied={() => toast(t('订单号已复制'))}
    />
  )
}
