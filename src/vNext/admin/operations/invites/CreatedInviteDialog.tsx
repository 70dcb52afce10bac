import type { Invite } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatCount, formatDate } from '../../../shell/kit/format'
import { OneTimeSecret } from '../../shared/OneTimeSecret'

interface CreatedInviteDialogProps {
  readonly invite: Invite
  readonly onClose: () => void
}

/** A new public code in full, this once. */
export function CreatedInviteDialog({ invite, onClose }: CreatedInviteDialogProps) {
  const { t } = useI18n()
  const { label, code, maxUses, expiresAt } = invite
  const expiry = expiresAt ? t('有效期至 {date}', { date: formatDate(expiresAt) }) : t('长期有效')
  return (
    <OneTimeSecret
      open
      title={t('已创建 · {name}', { name: t(label || '大众邀请码') })}
      name={t('aop.inviteCodeFallback')}
      secret={code ?? ''}
      warning={t(
        '明文邀请码只显示这一次（服务端仅保存哈希），请复制后再分发；关闭后无法再次查看，遗失需停用重建。',
      )}
      copyLabel="复制邀请码"
      copied={t('已复制邀请码')}
      onClose={onClose}
    >
      <p className="qc-invite-made">
        {t('可用 {n} 次 · {expiry}；用此码注册的用户都会记在你名下。', { n: formatCount(maxUses), expiry })}
        <span>{t('此码注册不发注册礼金、不产生首充返利——对外推广文案别写「注册即送」。')}</span>
      </p>
    </OneTimeSecret>
  )
}
