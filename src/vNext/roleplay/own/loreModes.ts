import type { LoreMode } from '../../core/api/types'

/** When an entry comes up: its chip, its choice in the editor, and the words that it needs for it. */
export const LORE_MODE_TEXTS = {
  constant: { chip: '常驻', choice: '常驻（每轮都带入）', words: null },
  keyword: {
    chip: '关键词',
    choice: '关键词（聊到触发词才带入）',
    words: { label: '触发词（空格分隔，至多 10 个）', placeholder: '雾岛 渡轮 民宿', hint: null },
  },
  presence: {
    chip: '在场',
    choice: '在场（剧本状态板出现该角色才带入）',
    words: {
      label: '角色名（空格分隔）',
      placeholder: '塔子',
      hint: '在场档专治单字名误触（如角色「寻」不会被「寻找」带进来）；仅剧本会话生效',
    },
  },
} as const satisfies Record<
  LoreMode,
  {
    readonly chip: string
    readonly choice: string
    readonly words: {
      readonly label: string
      readonly placeholder: string
      readonly hint: string | null
    } | null
  }
>
