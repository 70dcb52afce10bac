import type { Invite } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'

/** What is asked before a code is stopped or brought back. */
export function inviteQuestion({ kind, disabledAt, createdBy, label }: Invite) {
  const isPersonal = kind === 'personal'
  const name = isPersonal ? createdBy?.displayName || translate('该用户') : translate(label || '该码')
  if (disabledAt) {
    return {
      title: translate('恢复这枚邀请码？'),
      message: isPersonal
        ? translate(
            '恢复后旧码重新可用；若「{name}」已被自动换发过新码，会因一人一枚生效码的限制而恢复失败。',
            {
              name,
            },
          )
        : translate('恢复后「{name}」立即重新可用于注册。', { name }),
      confirmText: '恢复',
      danger: false,
    }
  }
  return {
    title: translate('停用这枚邀请码？'),
    message: isPersonal
      ? translate(
          '停用后此码立即不能再用于注册；「{name}」下次打开「邀请朋友」会自动获得一枚新码（适合处理码泄露）。',
          { name },
        )
      : translate('停用后「{name}」立即不能再用于注册；已注册用户不受影响，可随时恢复。', { name }),
    confirmText: '停用',
    danger: true,
  }
}
