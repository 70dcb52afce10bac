import type { PresetKind, PresetStatus } from '../../../core/api/types'

/** What one preset is. Text keys, like those below. */
export const KIND_LABELS = { scene: 'aop.scene', command: 'aop.command' } as const satisfies Record<
  PresetKind,
  string
>
export const BODY_LABELS = { scene: '场景指令', command: '指令模板' } as const satisfies Record<
  PresetKind,
  string
>
export const STATUS_LABELS = { published: '已发布', hidden: '已隐藏' } as const satisfies Record<
  PresetStatus,
  string
>
