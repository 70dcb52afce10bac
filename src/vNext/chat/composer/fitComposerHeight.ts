import { visibleArea } from '../../shell/kit/device/visibleArea'

const MAX_HEIGHT_PX = 120
const ONE_ROW_PX = 44
const SHARE_OF_SCREEN = 0.28

/** As high as its text, up to a share of what the on-screen keyboard leaves free, and always in full lines. */
export function fitComposerHeight(box: HTMLTextAreaElement): void {
  const shell = box.closest<HTMLElement>('[data-visible-height]')
  const visible = Number(shell?.dataset.visibleHeight) || visibleArea().height
  const look = getComputedStyle(box)
  const px = (value: string) => Number.parseFloat(value) || 0
  const line = px(look.lineHeight) || (px(look.fontSize) || 16) * 1.5
  const border = px(look.borderTopWidth) + px(look.borderBottomWidth)
  const frame = border + px(look.paddingTop) + px(look.paddingBottom)
  const limit = Math.min(MAX_HEIGHT_PX, Math.max(ONE_ROW_PX, Math.floor(visible * SHARE_OF_SCREEN)))
  const lines = Math.max(1, Math.floor((limit - frame) / line))
  const max = Math.ceil(frame + lines * line)
  box.style.maxHeight = `${max}px`
  box.style.height = 'auto'
  box.style.height = `${Math.min(box.scrollHeight + border, max)}px`
}
