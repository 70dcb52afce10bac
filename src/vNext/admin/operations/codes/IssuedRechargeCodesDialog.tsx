import type { NewRechargeCodeBatch } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney } from '../../../shell/kit/format'
import { OneTimeSecret } from '../../shared/OneTimeSecret'

interface IssuedRechargeCodesDialogProps {
  readonly batch: NewRechargeCodeBatch
  readonly onClose: () => void
}

/** The codes of a new batch in full, this once. */
export function IssuedRechargeCodesDialog({ batch, onClose }: IssuedRechargeCodesDialogProps) {
  const { t } = useI18n()
  const { codes, quantity, amountMicrounits } = batch
  return (
    <OneTimeSecret
      open
      title={t('已生成 {n} 张 · 每张 {amount}', { n: quantity, amount: formatMoney(amountMicrounits) })}
      name={t('充值码')}
      secret={codes.join('\n')}
      warning={t('明文充值码只显示这一次（服务端仅保存哈希），请复制后妥善分发；关闭后无法再次查看。')}
      copyLabel="复制全部"
      copied={t('已复制 {n} 个充值码', { n: codes.length })}
      onClose={onClose}
    />
  )
}
