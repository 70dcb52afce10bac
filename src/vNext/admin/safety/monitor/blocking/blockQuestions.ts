/** A switch that was pressed and waits for a yes. */
export interface BlockChange {
  /** Null for the master switch. */
  readonly category: string | null
  readonly turnOn: boolean
}

interface Question {
  readonly title: string
  readonly message: string
  readonly confirm: string
  /** It lets more through. */
  readonly danger?: true
}

const MASTER_QUESTIONS = {
  on: {
    title: '开启提示词拦截？',
    message:
      '开启后全站生效：命中硬拦词条的文生图/改图/视频请求会被直接拒绝，用户立刻收到提示。随时可以关回来。',
    confirm: '开启',
  },
  off: {
    title: '关闭提示词拦截？',
    message:
      '关闭后命中不再拒绝请求、只记进底账（标黄人工盯）。已勾选的「分类硬拦」与角色扮演的强制拦截不受影响，随时可以开回来。',
    confirm: '关闭',
    danger: true,
  },
} as const satisfies Record<string, Question>

const CATEGORY_QUESTIONS = {
  on: {
    title: '把「{category}」设为硬拦？',
    message: '设为硬拦后无视总开关：该分类命中一律直接拦截，用户立刻收到提示。随时可以改回来。',
    confirm: '设为硬拦',
  },
  off: {
    title: '取消「{category}」的硬拦？',
    message: '取消后该分类改回跟随总开关——总开关关闭时命中只记进底账、不再拦截。随时可以勾回来。',
    confirm: '取消硬拦',
    danger: true,
  },
} as const satisfies Record<string, Question>

export const questionOf = ({ category, turnOn }: BlockChange): Question =>
  (category === null ? MASTER_QUESTIONS : CATEGORY_QUESTIONS)[turnOn ? 'on' : 'off']

/** The backend takes the whole list. */
export const withCategory = (blocked: readonly string[], category: string, isBlocked: boolean): string[] => [
  ...blocked.filter(name => name !== category),
  ...(isBlocked ? [category] : []),
]
