import type { RoleCard } from '../../core/api/types'
import { fnv1aHash } from './fnv1aHash'
import { type GenreWorld, roleplayGenre } from './genres'

/** The accent of a conversation: marks and soft grounds, in light and in dark themes. */
export interface RoleplayPalette {
  readonly ink: string
  readonly soft: string
  readonly inkDark: string
  readonly softDark: string
}

const ROLEPLAY_PALETTES = [
  ['#8a5a30', 'rgba(154,102,54,.13)', '#dcb489', 'rgba(220,180,137,.15)'],
  ['#b25c1f', 'rgba(178,92,31,.12)', '#f0a866', 'rgba(240,168,102,.15)'],
  ['#46708f', 'rgba(70,112,143,.12)', '#9ec2dd', 'rgba(158,194,221,.15)'],
  ['#55804f', 'rgba(85,128,79,.12)', '#a4c89d', 'rgba(164,200,157,.16)'],
  ['#6b5d49', 'rgba(107,93,73,.12)', '#cbb794', 'rgba(203,183,148,.15)'],
  ['#a8721e', 'rgba(168,114,30,.12)', '#e6bc6d', 'rgba(230,188,109,.16)'],
  ['#3d6b9e', 'rgba(61,107,158,.12)', '#8fc3e8', 'rgba(143,195,232,.16)'],
  ['#4f8a80', 'rgba(79,138,128,.12)', '#a8d4c8', 'rgba(168,212,200,.16)'],
  ['#8c3a3f', 'rgba(140,58,63,.12)', '#e6a0a4', 'rgba(230,160,164,.15)'],
] as const

type PaletteIndex = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8

/** The service's own characters, by name: each keeps one of the first eight colours. */
const OFFICIAL_CHARACTER_PALETTES: ReadonlyMap<string, PaletteIndex> = new Map(
  Object.entries({ 沈渡: 0, 苏晚灯: 1, 陆星野: 2 } as const),
)

const WORLD_PALETTE_INDEX = {
  宫闱: 8,
  青冥: 7,
  翰墨: 4,
  月华: 8,
  异闻: 6,
  诡秘: 4,
  劫余: 5,
  星轨: 6,
  门径: 2,
  市井: 1,
  霓虹: 2,
  玄机: 0,
  群像: 0,
} as const satisfies Record<GenreWorld, PaletteIndex>

export function roleplayCardPalette(card: Pick<RoleCard, 'id' | 'type' | 'name' | 'tags'>): RoleplayPalette {
  const [ink, soft, inkDark, softDark] = ROLEPLAY_PALETTES[paletteIndex(card)]
  return { ink, soft, inkDark, softDark }
}

function paletteIndex({
  id,
  type,
  name,
  tags,
}: Pick<RoleCard, 'id' | 'type' | 'name' | 'tags'>): PaletteIndex {
  const official = OFFICIAL_CHARACTER_PALETTES.get(name)
  if (official !== undefined) return official
  if (type === 'script') return WORLD_PALETTE_INDEX[roleplayGenre(tags).world]
  return (fnv1aHash(id) % 8) as PaletteIndex
}
