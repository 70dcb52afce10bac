/** The world of every genre tag, in the order in which a card's tags are asked. */
const GENRE_WORLDS = {
  塔罗: '玄机',
  八字: '玄机',
  命理: '玄机',
  姻缘: '玄机',
  合婚: '玄机',
  玄学: '玄机',
  规则怪谈: '诡秘',
  惊悚: '诡秘',
  末日: '劫余',
  生存: '劫余',
  科幻: '星轨',
  修仙: '青冥',
  仙侠: '青冥',
  宫廷: '宫闱',
  古风: '翰墨',
  历史: '翰墨',
  乙女: '月华',
  恋爱: '月华',
  ABO: '月华',
  西幻: '异闻',
  异世界: '异闻',
  穿越: '门径',
  快穿: '门径',
  经营: '市井',
  养成: '市井',
  都市: '霓虹',
  现代: '霓虹',
  悬疑: '诡秘',
  解谜: '诡秘',
  冒险: '异闻',
  温情: '月华',
  轻喜: '市井',
  设定: '星轨',
  同人: '群像',
  影视: '群像',
  动漫: '群像',
} as const

export type GenreWorld = (typeof GENRE_WORLDS)[keyof typeof GENRE_WORLDS]

export interface Genre {
  /** The tag that names it. */
  readonly tag: string
  readonly world: GenreWorld
}

const GENRES: readonly Genre[] = Object.entries(GENRE_WORLDS).map(([tag, world]) => ({ tag, world }))

export function roleplayGenre(tags: readonly string[]): Genre {
  return GENRES.find(({ tag }) => tags.includes(tag)) ?? { tag: tags[0] ?? '设定', world: '群像' }
}
