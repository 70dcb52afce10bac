import type { RoleCard } from '../../core/api/types'
import { fnv1aHash } from './fnv1aHash'
import { type GenreWorld, roleplayGenre } from './genres'

/** The cover that a script without a picture gets from its name and genre. */
export interface CoverDesign {
  readonly bg1: string
  readonly bg2: string
  readonly ink: string
  readonly sealBg: string
  readonly sealInk: string
  /** One character. */
  readonly seal: string
  /** The title on the cover, at most 14 characters. */
  readonly core: string
  /** The title is set from top to bottom. */
  readonly vertical: boolean
  /** Fan fiction. */
  readonly isFan: boolean
  readonly tag: string
  readonly world: GenreWorld
}

interface CoverStyle {
  readonly h: number
  readonly s: number
  readonly l: number
  readonly ink: string
  readonly seal: string
  readonly sealBg: string
  readonly sealInk: string
}

const RED_SEAL = { sealBg: '#b7362b', sealInk: '#fff6ee' } as const

const WORLD_COVER_STYLES = {
  宫闱: { h: 355, s: 46, l: 24, ink: '#f4dfae', seal: '阙', sealBg: '#caa24f', sealInk: '#3a0d0d' },
  青冥: { h: 168, s: 30, l: 21, ink: '#dcefe3', seal: '仙', ...RED_SEAL },
  翰墨: { h: 34, s: 30, l: 24, ink: '#f0e3c4', seal: '史', ...RED_SEAL },
  月华: { h: 305, s: 22, l: 22, ink: '#f6e7ee', seal: '恋', ...RED_SEAL },
  异闻: { h: 248, s: 32, l: 22, ink: '#eee6cf', seal: '幻', sealBg: '#d8b45c', sealInk: '#1a1533' },
  诡秘: { h: 220, s: 10, l: 13, ink: '#d7d1c2', seal: '诡', sealBg: '#9e2b23', sealInk: '#f4efe6' },
  劫余: { h: 30, s: 16, l: 17, ink: '#e6d9b8', seal: '劫', sealBg: '#1a1712', sealInk: '#d8a12a' },
  星轨: { h: 224, s: 48, l: 17, ink: '#dbeaf7', seal: '星', sealBg: '#49d3e0', sealInk: '#04121a' },
  门径: { h: 212, s: 32, l: 22, ink: '#eaf1f2', seal: '穿', sealBg: '#e0b667', sealInk: '#1a2338' },
  市井: { h: 26, s: 52, l: 30, ink: '#f8e7c7', seal: '市', sealBg: '#b6472c', sealInk: '#fff6ee' },
  霓虹: { h: 208, s: 28, l: 17, ink: '#eef3f7', seal: '都', sealBg: '#e8b64c', sealInk: '#14202c' },
  玄机: { h: 270, s: 28, l: 19, ink: '#f2e8d4', seal: '玄', ...RED_SEAL },
  群像: { h: 250, s: 14, l: 15, ink: '#f2ead9', seal: '牌', ...RED_SEAL },
} as const satisfies Record<GenreWorld, CoverStyle>

const COVER_HUE_OFFSETS = [-60, -30, 0, 30, 60] as const
const COVER_LIGHTNESS_OFFSETS = [-3, 0, 3] as const
const MAX_TITLE_CHARS = 14
const MAX_VERTICAL_CHARS = 8

/** The same name and tags always give the same cover. */
export function scriptCoverDesign({ name, tags }: Pick<RoleCard, 'name' | 'tags'>): CoverDesign {
  const { tag, world } = roleplayGenre(tags)
  const { h, s, l, ink, seal, sealBg, sealInk } = WORLD_COVER_STYLES[world]
  const hash = fnv1aHash(name)
  const hue = h + (COVER_HUE_OFFSETS[hash % 5] ?? 0)
  const lightness = l + (COVER_LIGHTNESS_OFFSETS[(hash >>> 3) % 3] ?? 0)
  const { core, isFan } = cleanScriptTitle(name)
  const title = [...core].slice(0, MAX_TITLE_CHARS)
  return {
    bg1: hslColor(hue, s, lightness + 7),
    bg2: hslColor(hue, s + 4, lightness - 6),
    ink,
    sealBg,
    sealInk,
    seal,
    core: title.join(''),
    vertical: title.length <= MAX_VERTICAL_CHARS,
    isFan,
    tag,
    world,
  }
}

/** The title inside a name like "纯文字游戏：《雾岛》（完结）v2.0☆新". The order of the steps matters. */
export function cleanScriptTitle(name: string | null | undefined): {
  readonly core: string
  readonly isFan: boolean
} {
  const given = name ?? ''
  let title = given
    .trim()
    .replace(/^纯文字游戏\s*[:：]?\s*/, '')
    .replace(/[“”"]/g, '')
  title = (/[「『](.+?)[」』]/s.exec(title)?.[1]?.trim() ?? title)
    .replace(/\s*v\s*\d[\d.]*\s*/gi, ' ')
    .replace(/[☆★].*$/s, '')
    .replace(/[（(]\s*[^（()）]{1,14}\s*[)）]/g, '')
  const core = (/《(.+?)》/s.exec(title)?.[1] ?? title)
    .replace(/[《》]/g, '')
    .replace(/同人(?:文游|小说|文|游戏)?/g, '')
    .replace(/文字游戏|文游/g, '')
    .trim()
    .replace(/[·・\-—:：、,\s]+$/, '')
  return { core: core || '无题', isFan: /同人|二创/.test(given) }
}

export function hslColor(h: number, s: number, l: number): string {
  const percent = (value: number) => `${Math.min(100, Math.max(0, value))}%`
  return `hsl(${((h % 360) + 360) % 360} ${percent(s)} ${percent(l)})`
}
