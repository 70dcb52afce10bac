import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney } from '../../../shell/kit/format'

interface PaidAmountNoteProps {
  readonly amountMicrounits: number
  readonly paidAmountMicrounits?: number | null | undefined
}

/** What a buyer pays for a code, where that is not its face value. */
export function PaidAmountNote({ amountMicrounits, paidAmountMicrounits }: PaidAmountNoteProps) {
  const { t } = useI18n()
  if (paidAmountMicrounits == null || paidAmountMicrounits === amountMicrounits) return null
  return <small>{t('实付 {paid}', { paid: formatMoney(paidAmountMicrounits) })}</small>
}
