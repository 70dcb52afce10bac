import type { Stateboard } from '../../../core/api/types'

const INNKEEPER = '林栖'
const LODGER = '顾沉'
const FISHERMAN = '周野'

/** What the player can do next, behind every reply of a script. */
export const STORY_OPTIONS = `

（今晚不想再折腾，也可以回复「下一天」直接睁眼到明早。）

1. 💬 **问${INNKEEPER}什么叫「等潮的人」**：这句话她说了一半，就低头去擦那只已经很干净的杯子。
2. 🗝️ **上阁楼看看**：钥匙在你手里，趁天还亮着，先弄清那扇门为什么从外面上锁。
3. ⚓ **去码头等${FISHERMAN}**：他的渔船该靠岸了，昨夜灯塔下有没有人，整座岛只有他看得见。
4. ✍️ **自定义行动**。`

/** The status board of a script whose conversation holds this many messages. */
export function scriptStateboard(messageCount: number): Stateboard {
  return {
    时间地点: messageCount < 8 ? '雾岛渡口 · 黄昏' : '民宿大堂 · 夜',
    在场角色: messageCount < 6 ? [INNKEEPER] : [INNKEEPER, LODGER],
    体力: `${Math.max(40, 92 - 3 * messageCount)}/100`,
    理智: Math.max(35, 88 - 4 * messageCount),
    好感度: {
      [INNKEEPER]: 50 + Math.min(30, 2 * messageCount),
      ...(messageCount >= 4 && { [FISHERMAN]: 30 + messageCount }),
    },
    物品: messageCount < 4 ? ['房间钥匙'] : ['房间钥匙', '未署名的信', '半张平面图'],
    金钱: 1200 - 40 * messageCount,
    进度: `第${Math.max(1, Math.ceil(messageCount / 8))}章`,
  }
}
