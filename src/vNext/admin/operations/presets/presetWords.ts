import type { PresetKind } from '../../../core/api/types'

/** Text keys. */
export const KIND_LABELS = { scene: '场景', command: '指令' } as const satisfies Record<PresetKind, string>
export const BODY_LABELS = { scene: '场景指令', command: '指令模板' } as const satisfies Record<
  PresetKind,
  string
>
