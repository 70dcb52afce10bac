/** Put before the user's text when a masked edit is sent. */
export const MASK_EDIT_PROMPT_PREFIX =
  '参考图中红色半透明高亮标记的是要修改的区域：只修改红色区域内的内容，红色区域外的一切保持原样，成图中不得残留任何红色标记痕迹。要做的修改：'

/** How far two pictures' shapes may differ and still be laid over each other. */
export const ASPECT_RATIO_TOLERANCE = 0.02

/** The prompt as the user wrote it. */
export function stripMaskEditPrefix(prompt: string): string {
  return prompt.startsWith(MASK_EDIT_PROMPT_PREFIX) ? prompt.slice(MASK_EDIT_PROMPT_PREFIX.length) : prompt
}

export function sameAspectRatio(width1: number, height1: number, width2: number, height2: number): boolean {
  if (Math.min(width1, height1, width2, height2) <= 0) return false
  const ratio = width1 / height1
  return Math.abs(ratio - width2 / height2) / ratio <= ASPECT_RATIO_TOLERANCE
}

/** Blur of the mask's edge before the edited pixels are cut out. */
export function maskFeatherPx(width: number, height: number): number {
  return Math.max(4, Math.round(0.01 * Math.min(width, height)))
}

export function loadImageFromUrl(url: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('image load failed'))
    image.src = url
  })
}

export function readBlobAsDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}
