import type { DivinationKind } from '../../core/api/types'
import type { World } from '../worldTheme'

/** How a hall of divination presents itself; the texts are keys. */
export interface DivinationKindMeta {
  readonly kind: DivinationKind
  readonly world: World
  readonly base: 'light' | 'dark'
  readonly title: string
  readonly worldName: string
  readonly brief: string
  readonly emblem: string
  readonly latin: string
}

const KINDS = {
  tarot: {
    kind: 'tarot',
    world: 'xing',
    base: 'dark',
    title: '塔罗 · 星夜牌桌',
    worldName: '星穹',
    brief: '把问题交给牌——密码学随机，一次一问',
    emblem: '✦',
    latin: 'TAROT',
  },
  bazi: {
    kind: 'bazi',
    world: 'zhu',
    base: 'light',
    title: '八字 · 四柱堂',
    worldName: '朱砂',
    brief: '生辰入盘，五行有数——节气精确到分',
    emblem: '命',
    latin: 'BAZI',
  },
  hehun: {
    kind: 'hehun',
    world: 'hun',
    base: 'light',
    title: '月老 · 合婚殿',
    worldName: '琉璃暖',
    brief: '两个人一张盘——双盘合参，三维评分',
    emblem: '緣',
    latin: 'HEHUN',
  },
} as const satisfies Record<DivinationKind, DivinationKindMeta>

/** As they stand in the hall. */
export const DIVINATION_KINDS: readonly DivinationKindMeta[] = Object.values(KINDS)

export function divinationKindMeta(kind: DivinationKind | null): DivinationKindMeta | null {
  return DIVINATION_KINDS.find(meta => meta.kind === kind) ?? null
}

export function divinationWorld(kind: DivinationKind | null): World | null {
  return divinationKindMeta(kind)?.world ?? null
}
