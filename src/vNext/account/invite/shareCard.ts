import { translate } from '../../core/i18n/translate'
import { picturePen } from '../../shell/kit/device/picturePen'
import { SMALL_MARK_STROKES } from '../../shell/kit/ui/markStrokes'
import type { QrModules } from './qr/encodeQr'

// The picture that friends get: always on light paper, whatever the theme.

const SHARE_CARD_WIDTH = 720
const SHARE_CARD_PADDING = 48
const SHARE_CARD_HEADER_HEIGHT = 84
const SHARE_CARD_QR_SIZE = 468
const SHARE_CARD_PAPER = '#F7F4EC'
const SHARE_CARD_INK = '#2F3B46'
const SHARE_CARD_MUTED = '#77828C'
const SHARE_CARD_SLATE = '#5F6D7A'
const SHARE_CARD_GOLD = '#BC9A5C'
const SHARE_CARD_TILE = '#F4F0E6'

const SANS = 'system-ui, -apple-system, "PingFang SC", "Microsoft YaHei", sans-serif'
const SHARE_CARD_TITLE_FONT = `600 40px ${SANS}`
const SHARE_CARD_BODY_FONT = `400 22px ${SANS}`
const SHARE_CARD_HOST_FONT = `400 20px ${SANS}`
const SHARE_CARD_CODE_FONT = '600 40px ui-monospace, SFMono-Regular, Menlo, system-ui, sans-serif'

/** Modules of light on every side, without which a reader finds no code. */
const QUIET_ZONE = 4
const NOTE_LINE_HEIGHT = 34
const HOST_HEIGHT = 32
const CENTRE = SHARE_CARD_WIDTH / 2
const TEXT_WIDTH = SHARE_CARD_WIDTH - 2 * SHARE_CARD_PADDING

interface ShareCard {
  readonly matrix: QrModules
  readonly code: string
  readonly note: string
  /** Where the link leads; may be empty. */
  readonly host: string
}

/** Draws the card as a PNG. */
export async function renderInviteShareCard({ matrix, code, note, host }: ShareCard): Promise<Blob> {
  const canvas = document.createElement('canvas')
  const context = picturePen(canvas)
  context.font = SHARE_CARD_BODY_FONT
  const noteLines = wrapCanvasText(context, note, TEXT_WIDTH)

  const titleTop = SHARE_CARD_PADDING + SHARE_CARD_HEADER_HEIGHT + 24
  const sloganTop = titleTop + 58
  const qrTop = sloganTop + 56
  const moduleSize = Math.max(3, Math.floor(SHARE_CARD_QR_SIZE / (matrix.length + 2 * QUIET_ZONE)))
  const codeTop = qrTop + moduleSize * (matrix.length + 2 * QUIET_ZONE) + 34
  const noteTop = codeTop + 60
  const hostTop = noteTop + noteLines.length * NOTE_LINE_HEIGHT

  // A canvas forgets its font and colours when it is resized.
  canvas.width = SHARE_CARD_WIDTH
  canvas.height = hostTop + (host ? HOST_HEIGHT : 0) + SHARE_CARD_PADDING
  context.fillStyle = SHARE_CARD_PAPER
  context.fillRect(0, 0, canvas.width, canvas.height)
  drawLogo(context, CENTRE, SHARE_CARD_PADDING, SHARE_CARD_HEADER_HEIGHT)
  drawQr(context, matrix, qrTop, moduleSize)

  context.textAlign = 'center'
  context.textBaseline = 'top'
  const write = (text: string, top: number, font: string, colour: string) => {
    context.font = font
    context.fillStyle = colour
    context.fillText(text, CENTRE, top, TEXT_WIDTH)
  }
  write(translate('栖川'), titleTop, SHARE_CARD_TITLE_FONT, SHARE_CARD_INK)
  write(translate('一个账号，装下你需要的所有模型'), sloganTop, SHARE_CARD_BODY_FONT, SHARE_CARD_MUTED)
  write(code, codeTop, SHARE_CARD_CODE_FONT, SHARE_CARD_INK)
  noteLines.forEach((line, index) => {
    write(line, noteTop + index * NOTE_LINE_HEIGHT, SHARE_CARD_BODY_FONT, SHARE_CARD_MUTED)
  })
  if (host) write(host, hostTop, SHARE_CARD_HOST_FONT, SHARE_CARD_SLATE)
  return toPng(canvas)
}

function toPng(canvas: HTMLCanvasElement): Promise<Blob> {
  return new Promise((resolve, reject) => {
    canvas.toBlob(blob => {
      if (blob) resolve(blob)
      else reject(new Error(translate('图片处理失败，请换一张试试')))
    }, 'image/png')
  })
}

function drawQr(context: CanvasRenderingContext2D, matrix: QrModules, top: number, moduleSize: number): void {
  const side = moduleSize * (matrix.length + 2 * QUIET_ZONE)
  const left = Math.round((SHARE_CARD_WIDTH - side) / 2)
  context.fillStyle = '#FFFFFF'
  fillRoundRect(context, left, top, side, side, 16)
  context.fillStyle = '#000000'
  matrix.forEach((row, y) => {
    row.forEach((dark, x) => {
      if (!dark) return
      const [moduleLeft, moduleTop] = [
        left + (x + QUIET_ZONE) * moduleSize,
        top + (y + QUIET_ZONE) * moduleSize,
      ]
      context.fillRect(moduleLeft, moduleTop, moduleSize, moduleSize)
    })
  })
}

/** The small mark on its tile. */
function drawLogo(context: CanvasRenderingContext2D, centreX: number, top: number, size: number): void {
  context.save()
  context.translate(centreX - size / 2, top)
  context.scale(size / 1024, size / 1024)
  context.fillStyle = SHARE_CARD_TILE
  fillRoundRect(context, 0, 0, 1024, 1024, 225)
  context.strokeStyle = SHARE_CARD_SLATE
  context.lineWidth = 88
  context.lineCap = 'round'
  for (const stroke of SMALL_MARK_STROKES) context.stroke(new Path2D(stroke))
  context.fillStyle = SHARE_CARD_GOLD
  context.beginPath()
  context.arc(506, 720, 58, 0, 2 * Math.PI)
  context.fill()
  context.restore()
}

const WORD_PART = '[!-~’]'
const BEGUN_WORD = new RegExp(`(?<= )${WORD_PART}+$`)

/**
 * Cuts a text into lines that fit. Chinese breaks between any two characters; a Latin word that has begun goes
 * to the next line with its end.
 */
export function wrapCanvasText(
  context: Pick<CanvasRenderingContext2D, 'measureText'>,
  text: string,
  maxWidth: number,
): string[] {
  const lines: string[] = []
  for (const paragraph of text.split('\n')) {
    let line = ''
    // By code points, so that no emoji is cut in half.
    for (const character of paragraph) {
      if (line && context.measureText(line + character).width > maxWidth) {
        const begun = (character.match(WORD_PART) && line.match(BEGUN_WORD)?.[0]) ?? ''
        lines.push(line.slice(0, line.length - begun.length))
        line = begun
      }
      line += character
    }
    lines.push(line)
  }
  return lines.map(line => line.trim()).filter(Boolean)
}

function fillRoundRect(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
): void {
  context.beginPath()
  // Browsers before 2023 draw square corners.
  if (typeof context.roundRect === 'function') context.roundRect(x, y, width, height, radius)
  else context.rect(x, y, width, height)
  context.fill()
}
