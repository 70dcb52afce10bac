import type { CoachSectionId } from '../kit/guides/marks'
import { findDrawn, isModelPickerOpen, isOverlayOpen, OPEN_SHEET } from './coachScreen'
import type { CoachSide } from './placeCoachBubble'

export interface CoachAnchor {
  readonly el: HTMLElement
  readonly placement: CoachSide | 'auto'
  readonly text: string
}

export interface CoachStep {
  /** The control that the step explains, or null while it is not on screen. */
  readonly resolve: () => CoachAnchor | null
  readonly skipWhen?: () => boolean
}

export interface CoachScript {
  readonly id: string
  /** The section starts, and stays, only while this holds. */
  readonly gate: () => boolean
  /** Shows over open sheets. */
  readonly elevated?: boolean
  readonly steps: readonly CoachStep[]
}

export interface CoachTip extends CoachStep {
  readonly id: string
  /** The tip as a section of its one step. */
  readonly script: CoachScript
}

const isPageFree = () => !isOverlayOpen()

/** Points at the first selector that finds something. */
function point(placement: CoachAnchor['placement'], text: string, ...selectors: string[]): CoachStep {
  return {
    resolve: () => {
      for (const selector of selectors) {
        const el = findDrawn(selector)
        if (el) return { el, placement, text }
      }
      return null
    },
  }
}

const firstOf = (...steps: CoachStep[]): CoachStep => ({
  resolve: () => {
    for (const step of steps) {
      const anchor = step.resolve()
      if (anchor) return anchor
    }
    return null
  },
})

function tip(id: string, text: string, selector: string): CoachTip {
  const step = point('above', text, selector)
  return { id, ...step, script: { id: `tip.${id}`, gate: () => true, steps: [step] } }
}

const PILLS = {
  model: '.qc-tool-pill-model',
  websearch: '.qc-websearch-pill',
  // Other pills have this class too, and stand first where a model does not reason.
  effort: '.qc-tool-pill-icon[data-purpose="effort"]',
  context: '.qc-tool-pill-ctx',
} as const

const MEDIA_ENTRY = '画画、做视频，入口在这里'

const HOME: CoachScript = {
  id: 'home' satisfies CoachSectionId,
  gate: isPageFree,
  steps: [
    point('above', '想换个 AI？点这枚胶囊', PILLS.model),
    point('above', '联网搜索：AI 的知识有截止日期，开「智能」它需要新消息时会自己上网查', PILLS.websearch),
    point('above', '思考程度＝AI 答题前想多久：想得久更聪明也更慢，平时「默认」就好', PILLS.effort),
    point(
      'above',
      '这个数字是本条对话已用的 token（AI 的记性占用）：聊得越久越大，点开能看明细',
      PILLS.context,
    ),
    firstOf(
      point('below', MEDIA_ENTRY, '.qc-conv-modgrid'),
      point('above', MEDIA_ENTRY, '.qc-conv-footer'),
      point('auto', MEDIA_ENTRY, '.qc-console-navitem[href*="/images"]'),
      point(
        'below',
        '画画、做视频：点这里打开会话列表就能看到入口',
        '.qc-chat-top > .qc-iconbtn:first-child',
      ),
    ),
    point('below', '余额和充值在这里查看，赠金以钱包实际到账为准', '.qc-chat-top a.qc-iconbtn'),
  ],
}

const PICKED_MODEL = `${OPEN_SHEET} .qc-mp-pick.is-selected`
const ANY_MODEL = `${OPEN_SHEET} .qc-mp-pick`

const MODEL_PICKER: CoachScript = {
  id: 'model-picker' satisfies CoachSectionId,
  gate: isModelPickerOpen,
  elevated: true,
  steps: [
    point(
      'auto',
      '每款下面都标着单价，按实际用量结算，用多少扣多少',
      `${PICKED_MODEL} .qc-model-pricing`,
      `${ANY_MODEL} .qc-model-pricing`,
    ),
    point(
      'auto',
      '点行尾的 ☆ 收藏常用模型，集中到「收藏」页签快速切换',
      `${PICKED_MODEL} + .qc-mp-star`,
      `${OPEN_SHEET} .qc-mp-star`,
    ),
    point('auto', '点任意一款立刻换过去，这条对话接着聊；余额所有模型通用', PICKED_MODEL, ANY_MODEL),
  ],
}

const ME: CoachScript = {
  id: 'me' satisfies CoachSectionId,
  gate: isPageFree,
  steps: [
    point('below', '注册送的体验金已计入这里的余额；不够用点「去充值」', '.qc-me2 .me2-hero'),
    point('auto', '充值、兑换充值码、查账单，都在「钱包与充值」里', '.qc-me2 a.me2-row[href^="#/wallet"]'),
    point('auto', '忘了怎么玩？点这里可以随时重播新手教程', '.qc-me2 .me2-row-guide'),
  ],
}

const IMAGES: CoachScript = {
  id: 'images' satisfies CoachSectionId,
  gate: isPageFree,
  steps: [
    point('below', '不知道画什么？打开「找灵感」，选一条示例直接用', 'button.qc-insp-head'),
    point('auto', '想画什么，用一句话写在这里就行', 'textarea.qc-img-prompt'),
    point('auto', '手机里的照片也能改：点「改一张照片」，再说改哪里', 'button.qc-refimg-editown'),
  ],
}

const CREATE_PANEL = '.qc-vs-create'
const VIDEO_MODE_SWITCH = `${CREATE_PANEL} .qc-seg:not(.qc-vid-seclen-presets, .qc-vid-ratio-presets)`
const isCreatePanelOpen = () => findDrawn(CREATE_PANEL) !== null

const VIDEO_TABS = point(
  'below',
  '做片要 3–5 分钟，不用守着；做好的在「成片」，排队的在「任务」',
  '.qc-vidstudio > .qc-vidtabs',
)

const VIDEOS: CoachScript = {
  id: 'videos' satisfies CoachSectionId,
  gate: isPageFree,
  steps: [
    point('auto', '第一次玩先看这排样片：点开一条，喜欢就一键照着做', `${CREATE_PANEL} .qc-vsg`),
    point(
      'auto',
      '先挑一个模型：清晰度、有声无声、能拍几秒，都写在名字底下',
      `${CREATE_PANEL} .qc-vid-modelpick`,
    ),
    {
      ...point('auto', '想让照片动起来？切到「图生视频」，传一张图当画面起点', VIDEO_MODE_SWITCH),
      skipWhen: () => isCreatePanelOpen() && findDrawn(VIDEO_MODE_SWITCH) === null,
    },
    point(
      'auto',
      '想拍什么，一句话写在这里；不会写就点下面「试一试」的现成句子',
      `${CREATE_PANEL} textarea.qc-img-prompt:not(.qc-factory *)`,
    ),
    point('auto', '第一次建议选 4 秒试试水，满意再拍长的', `${CREATE_PANEL} .qc-vid-seclen-presets`),
    point('auto', '发抖音选 9:16 竖屏；拿不准就用「自动」', `${CREATE_PANEL} .qc-vid-ratio-presets`),
    point('auto', '想要配音和音效，就打开这个开关', `${CREATE_PANEL} .qc-vid-audio-row`),
    point('auto', '点这里开拍；通常几分钟出片，完成会通知你', `${CREATE_PANEL} .qc-btn-primary`),
    { resolve: () => (isCreatePanelOpen() ? VIDEO_TABS.resolve() : null) },
  ],
}

export const COACH_MARKS_BY_ROUTE: Readonly<Record<string, readonly CoachScript[]>> = {
  '/chat': [MODEL_PICKER, HOME],
  '/me': [ME],
  '/images': [IMAGES],
  '/videos': [VIDEOS],
}

export const TIPS_BY_ROUTE: Readonly<Record<string, readonly CoachTip[]>> = {
  '/chat': [
    tip(
      'token',
      '还记得吗：token 是 AI 读写文字的小块，一个汉字常合 1～2 块；这里显示本条对话已经用了多少',
      PILLS.context,
    ),
    tip(
      'context',
      'AI 每次答话都把这条对话从头读一遍——聊太长会变慢，点开这里可以「压缩上下文」',
      PILLS.context,
    ),
    tip('effort', '提醒一下：「思考程度」调 AI 想多久，想久更聪明也更慢；不确定就放「默认」', PILLS.effort),
    tip('websearch', '问最新消息前看一眼这里：「智能」联网开着，AI 需要时会自己上网查', PILLS.websearch),
  ],
}
