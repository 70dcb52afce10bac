/** What the texts of the tour depend on. Two of these hold at a time: one of each row. */
export type TourTrait = 'veteran' | 'newcomer' | 'wide' | 'workbench' | 'classic'

export type TourStepId = 'hello' | 'features' | 'model' | 'terms' | 'media' | 'wallet' | 'fast'
export type TourDemoName = 'model-switch' | 'drawer-entry'
export type TourDestination = 'gallery'

interface Conditional {
  /** Left out unless one of these traits holds. */
  readonly only?: readonly TourTrait[]
}

export interface TourLine extends Conditional {
  readonly icon?: string
  /** "**" turns bold on and off. */
  readonly text: string
  readonly gap?: boolean
}

export interface TourChoice {
  readonly id: string
  readonly label: string
  readonly sub?: string
  readonly recommended?: boolean
  readonly next: TourStepId
}

export interface TourAction extends Conditional {
  readonly id: string
  readonly label: string
  readonly primary?: boolean
  readonly dest?: TourDestination
}

export interface TourStep {
  readonly id: TourStepId
  readonly lines: readonly TourLine[]
  /** The step that follows by itself. */
  readonly auto?: TourStepId
  readonly demo?: TourDemoName
  readonly choices?: readonly TourChoice[]
  readonly actions?: readonly TourAction[]
}

const LIST_IN_REACH = ['workbench', 'classic'] as const

export const WELCOME_TOUR_STEPS: readonly TourStep[] = [
  {
    id: 'hello',
    lines: [
      { icon: '👋', text: '你好呀，我是栖川小助手！' },
      {
        text: '栖川这一个 App 里就能用遍全球主流 AI：Claude、GPT、Gemini、Grok、DeepSeek、Kimi……三十多款，一份余额随便换着用。这份上手教程是新做的，一分钟带你把玩法过一遍，随时可以跳过。',
        gap: true,
        only: ['veteran'],
      },
      {
        text: '欢迎来到栖川 —— 在这一个 App 里用遍全球主流 AI：Claude、GPT、Gemini、Grok、DeepSeek、Kimi……三十多款，一份余额随便换着用。',
        gap: true,
        only: ['newcomer'],
      },
    ],
    auto: 'features',
  },
  {
    id: 'features',
    lines: [
      { icon: '✨', text: '**在这里你可以：**' },
      { icon: '💬', text: '**聊天问答** — 写作、翻译、编程、答疑，模型随点随换' },
      { icon: '🎨', text: '**AI 画画** — 文字生图、上传照片改图，还有灵感库照着玩' },
      { icon: '🎬', text: '**AI 视频** — 一句话生成带配音的短视频' },
      { icon: '🖼', text: '**样品画廊** — 不知道玩什么？先看看别人的成品，一键照着做' },
      { text: '你以前用过这类 AI 工具吗？', gap: true },
    ],
    choices: [
      {
        id: 'newbie',
        label: '我是新手，带我逛逛',
        sub: '花一分钟认识栖川',
        recommended: true,
        next: 'model',
      },
      { id: 'pro', label: '我很熟，直接开始', sub: '只看三句要点', next: 'fast' },
    ],
  },
  {
    id: 'model',
    lines: [
      { icon: '🔄', text: '先教最重要的一招：**换模型**' },
      { text: '聊天输入框 **下方右侧** 有一枚写着模型名的小胶囊，点开就能换一位 AI 来回答：', gap: true },
      { text: '· **Anthropic** — Claude 系，公认全球最强，写作编程都是顶级，程序员的心头好' },
      { text: '· **GPT** — OpenAI 出品，ChatGPT 就是它家，AI 的代名词，全能均衡' },
      { text: '· **Google** — Gemini 系，网友戏称「美国豆包」，亲切爱聊，看图和超长内容是真强' },
      { text: '· **xAI** — Grok 系，快人快语，最新的消息问它就对了' },
      { text: '· **深度求索** — DeepSeek，「国产之光」，把 AI 价格打下来的那位，便宜大碗' },
      { text: '· **月之暗面** — Kimi，长文档总结起家，如今写网页前端一把好手' },
      { text: '· **智谱** — GLM 系，清华系学霸，中文扎实，认真的问题交给它' },
      { text: '拿不准就用默认的——随时能换，余额全通用。', gap: true },
    ],
    demo: 'model-switch',
    choices: [{ id: 'next1', label: '下一步', next: 'terms' }],
  },
  {
    id: 'terms',
    lines: [
      { icon: '📖', text: '顺便认识三个新词，之后界面上会经常见到：' },
      {
        text: '**token** — AI 不按「字」读书：它先把文字切成自己认识的小块再读，每块叫一个 token。汉字不在它的常用块表里，常被拆成 1～2 块，所以字数和 token 数对不上。',
        gap: true,
      },
      {
        text: '**上下文** — AI 的「短期记性」：每次答话前，它都把这条对话从头读一遍。聊得越长，它要读的也越多，回复会变慢。输入框旁的数字就是当前用量，点开能看明细。',
        gap: true,
      },
      {
        text: '**思考程度** — AI 答题前「想多久」：想得久答得更细，也更慢。日常用「默认」就够。',
        gap: true,
      },
    ],
    choices: [{ id: 'next-terms', label: '下一步', next: 'media' }],
  },
  {
    id: 'media',
    lines: [
      { icon: '🎨', text: '画画和做视频的入口在这里：' },
      { text: '「图片」和「视频」的入口在 **左侧导航** 里，随时可点。', gap: true, only: ['wide'] },
      {
        text: '**左上角** 的会话列表顶部，就有 **「图片」** 和 **「视频」** 两个入口。',
        gap: true,
        only: ['workbench'],
      },
      {
        text: '打开 **左上角** 的会话列表，底部就有 **「生成图片」** 和 **「生成视频」** 两个按钮。',
        gap: true,
        only: ['classic'],
      },
      {
        text: '第一次玩，推荐先逛逛 **样品画廊**（就在生成视频页里）：每条样片都能一键拿来照着做。',
        gap: true,
      },
    ],
    demo: 'drawer-entry',
    choices: [{ id: 'next2', label: '下一步', next: 'wallet' }],
  },
  {
    id: 'wallet',
    lines: [
      { icon: '💰', text: '最后一件事：' },
      { text: '新用户注册即送 **体验金**，已经到账。', gap: true, only: ['newcomer'] },
      {
        text: '余额和充值在 **右上角头像 → 钱包**；遇到问题去 **我的 → 反馈与建议** 找我们。',
        gap: true,
      },
      { icon: '🎉', text: '玩得开心！', gap: true },
    ],
    actions: [
      { id: 'start', label: '回到我的对话', primary: true, only: ['veteran'] },
      { id: 'start', label: '开始第一次对话', primary: true, only: ['newcomer'] },
      { id: 'gallery', label: '去逛样品画廊', dest: 'gallery' },
    ],
  },
  {
    id: 'fast',
    lines: [
      { text: '好嘞，那只提三件事：' },
      { icon: '🔄', text: '**换模型** — 聊天输入框下方右侧的模型胶囊，点一下就换', gap: true },
      { icon: '🎨', text: '**画画 / 视频** — 入口在左侧导航里', only: ['wide'] },
      { icon: '🎨', text: '**画画 / 视频** — 入口就在左上角的会话列表里', only: LIST_IN_REACH },
      { icon: '💰', text: '**余额与充值** — 在右上角头像 → 钱包' },
      { text: '祝你玩得开心！', gap: true },
    ],
    actions: [{ id: 'start', label: '开始使用', primary: true }],
  },
]

/** The script as this user sees it on this screen. */
export function tourStepsFor(traits: readonly TourTrait[]): TourStep[] {
  const applies = ({ only }: Conditional) => !only || only.some(trait => traits.includes(trait))
  return WELCOME_TOUR_STEPS.map(({ demo, ...step }) => ({
    ...step,
    lines: step.lines.filter(applies),
    ...(step.actions && { actions: step.actions.filter(applies) }),
    // Beside the side navigation there is no drawer to show.
    ...(demo && !(demo === 'drawer-entry' && traits.includes('wide')) && { demo }),
  }))
}
