import type { RoleplayOverview } from '../../../../core/api/types'
import { translate } from '../../../../core/i18n/translate'
import { shortYuan } from '../yuan'

export interface RoleplayKpiTile {
  /** All texts are shown as they are. */
  readonly label: string
  readonly value: string
  readonly sub: string
  /** Waits for somebody. */
  readonly highlight: boolean
}

export function roleplayKpiTiles(overview: RoleplayOverview): readonly RoleplayKpiTile[] {
  const { characters, scripts, pendingRequests, attestedUsers, moderation7d, tts } = overview
  // Older backends count no frozen conversations.
  const fuse: Partial<RoleplayOverview['fuse']> | undefined = overview.fuse
  const frozen = fuse?.frozenConversations ?? 0
  const tile = (label: string, value: number | string, sub: string, highlight = false) => ({
    label: translate(label),
    value: String(value),
    sub,
    highlight,
  })
  return [
    tile('在架角色', characters.published, translate('隐藏 {n}', { n: characters.hidden })),
    tile(
      '在架剧本',
      scripts.published,
      translate('隐藏 {n} · 玩家投稿 {u}', { n: scripts.hidden, u: scripts.ugc }),
    ),
    tile('待复核', pendingRequests, translate('上架申请'), pendingRequests > 0),
    tile('已成年确认', attestedUsers, translate('人')),
    tile(
      '7 天命中',
      `${moderation7d.flagged}/${moderation7d.blocked}`,
      translate('留痕/拦截'),
      moderation7d.blocked > 0,
    ),
    tile('语音收入', `¥${shortYuan(tts.revenueMicrounits, 2)}`, translate('{n} 条点播', { n: tts.count })),
    tile('熔断', frozen, translate('冻结会话 · 24h 下架 {n}', { n: fuse?.cardsHidden24h ?? 0 }), frozen > 0),
  ]
}
