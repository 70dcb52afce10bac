import type { RoleplaySettings } from '../../../../core/api/types'

/** In the order in which they are opened; the labels are text keys. */
export const ROLEPLAY_GATES = [
  { field: 'enabled', label: '模块总闸' },
  { field: 'scriptsEnabled', label: '剧本馆' },
  { field: 'ugcUploadEnabled', label: '用户上传' },
  { field: 'ugcPublishEnabled', label: '申请上架' },
] as const satisfies readonly { readonly field: keyof RoleplaySettings; readonly label: string }[]

export interface GateTurn {
  readonly field: (typeof ROLEPLAY_GATES)[number]['field']
  readonly opens: boolean
}

/** What is asked before a gate turns; all texts are keys. */
export function gateQuestion({ field, opens }: GateTurn) {
  const isGrandOpening = opens && field === 'enabled'
  return {
    title: opens ? '确认开闸？' : '确认关闸？',
    message: isGrandOpening
      ? '打开模块总闸后，所有用户端入口立即可见。请确认备案与合规安排已到位。'
      : '翻键实时生效，可随时再翻回来。',
    confirmText: opens ? '开闸' : '关闸',
    danger: isGrandOpening,
  }
}
