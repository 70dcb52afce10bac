import type { RoleCard } from '../../core/api/types'

export const ALL_CATEGORY = '全部'
export const FAVORITES_TAB = '__fav__'
export const OTHER_CATEGORY = '其他'

/** The tags of each category, whose key is its name. A script belongs to the first that knows one of its tags. */
const SHELF_CATEGORIES = {
  古风宫廷: ['宫廷', '古风', '古风宫廷'],
  恋爱乙女: ['乙女', '恋爱', '恋爱乙女', 'BL', 'GL', 'GB恋爱'],
  影视同人: ['影视'],
  动漫同人: ['动漫'],
  西幻异世界: ['西幻', '异世界', '冒险'],
  现代都市: ['都市', '现代', '温情', '现代都市'],
  经营养成: ['经营', '养成', '轻喜', '经营模拟'],
  惊悚怪谈: ['惊悚', '规则怪谈', '悬疑', '解谜', '惊悚怪谈', '悬疑推理'],
  修仙仙侠: ['修仙', '仙侠', '修仙仙侠'],
  穿越快穿: ['穿越', '快穿', '穿越快穿'],
  历史: ['历史'],
  末日生存: ['末日', '生存', '末日生存'],
  科幻设定: ['科幻', '设定', 'ABO', '哨向'],
  女尊: ['女尊'],
  娱乐圈: ['娱乐圈'],
  校园: ['校园'],
  武侠: ['武侠'],
  系统无限流: ['系统流', '无限流'],
} as const satisfies Readonly<Record<string, readonly string[]>>

const CATEGORIES: readonly (readonly [string, readonly string[]])[] = Object.entries(SHELF_CATEGORIES)
const FAN_TAG = '同人'
const FAN_CATEGORY = '影视同人' satisfies keyof typeof SHELF_CATEGORIES

export function shelfCategoryOf(tags: readonly string[]): string {
  const category = CATEGORIES.find(([, known]) => known.some(tag => tags.includes(tag)))
  return category?.[0] ?? (tags.includes(FAN_TAG) ? FAN_CATEGORY : OTHER_CATEGORY)
}

export interface CategoryCount {
  readonly key: string
  readonly count: number
}

/** The categories that have scripts, the fullest first and the rest at the end. */
export function countShelfCategories(scripts: readonly Pick<RoleCard, 'tags'>[]): readonly CategoryCount[] {
  const counts = new Map<string, number>()
  for (const { tags } of scripts) {
    const key = shelfCategoryOf(tags)
    counts.set(key, (counts.get(key) ?? 0) + 1)
  }
  const counted = (key: string) => ({ key, count: counts.get(key) ?? 0 })
  return [
    ...CATEGORIES.map(([key]) => counted(key)).sort((a, b) => b.count - a.count),
    counted(OTHER_CATEGORY),
  ].filter(({ count }) => count > 0)
}
