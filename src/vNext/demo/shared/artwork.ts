const TITLE_LENGTH = 14
const FONT = 'Songti SC, STSong, Noto Serif CJK SC, serif'

const SPIRAL =
  'M 728 572 A 226 226 0 0 1 506 840 A 195 195 0 0 1 320 616 A 160 160 0 0 1 506 464 ' +
  'A 128 128 0 0 1 628 616 A 100 100 0 0 1 506 712'
const SHORT_STROKES = ['M 402 244 L 612 244', 'M 324 356 L 702 356']

const XML_ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
}
const escapeXml = (text: string) => text.replace(/[&<>"']/g, letter => XML_ENTITIES[letter] ?? letter)

/** Half characters and control codes, which neither an address nor a picture's text can hold. */
const UNPRINTABLE = /[\p{Surrogate}\p{Control}\uFFFE\uFFFF]/gu

function titleOf(prompt: string): string {
  const text = prompt.replace(/\s+/g, ' ').trim().replace(UNPRINTABLE, '\uFFFD')
  const letters = Array.from(text)
  return letters.length > TITLE_LENGTH ? `${letters.slice(0, TITLE_LENGTH).join('')}…` : text
}

function sidesOf(size: string): [width: number, height: number] {
  const [width = '', height = ''] = size.split('x')
  const side = (text: string) => (/^\s*\d+\s*$/.test(text) && Number(text)) || 1024
  return [side(width), side(height)]
}

/** The placeholder picture of a prompt, as an SVG data URL. Even and odd indexes are laid out differently. */
export function makeDemoImageDataUrl(prompt: string, size: string, index: number): string {
  const [width, height] = sidesOf(size)
  const least = Math.min(width, height)
  const centred = index % 2 === 0
  const scale = (least / 1024) * (centred ? 1.06 : 0.62)
  const motif = centred
    ? { x: width / 2 - 512 * scale, y: 0.4 * height - 620 * scale, strokes: [SPIRAL] }
    : { x: width - 640 * scale, y: 0.06 * height, strokes: [SPIRAL, ...SHORT_STROKES] }
  const title = centred
    ? { x: width / 2, y: 0.76 * height, anchor: 'middle' }
    : { x: Math.round(0.1 * width), y: 0.24 * height, anchor: 'start' }

  const seal = Math.round(0.056 * least)
  const sealX = Math.round(centred ? width - seal - 0.075 * width : 0.075 * width)
  const sealY = Math.round(height - seal - 0.075 * height)
  const insetX = Math.round(0.03 * width)
  const insetY = Math.round(0.03 * height)

  const line = (text: string, y: number, fontSize: number, style: string) =>
    `<text x="${title.x}" y="${Math.round(y)}" text-anchor="${title.anchor}" font-family="${FONT}" ` +
    `font-size="${Math.round(fontSize)}" ${style}>${text}</text>`

  const svg = [
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">`,
    '<defs><linearGradient id="paper" x1="0" y1="0" x2="0" y2="1">',
    '<stop offset="0" stop-color="#F4F0E6"/><stop offset="1" stop-color="#E9E3D3"/></linearGradient></defs>',
    `<rect width="${width}" height="${height}" fill="url(#paper)"/>`,
    `<g transform="translate(${motif.x.toFixed(1)} ${motif.y.toFixed(1)}) scale(${scale.toFixed(4)})" `,
    'fill="none" stroke="#5F6D7A" stroke-opacity="0.12" stroke-width="58" stroke-linecap="round">',
    ...motif.strokes.map(path => `<path d="${path}"/>`),
    '</g>',
    `<rect x="${insetX}" y="${insetY}" width="${width - 2 * insetX}" height="${height - 2 * insetY}" `,
    'fill="none" stroke="#D2CBB8" stroke-width="2"/>',
    line(escapeXml(titleOf(prompt)), title.y, 0.042 * least, 'fill="#46505A" letter-spacing="2"'),
    line(
      `Nano Banana · 演示 · ${width} × ${height}`,
      title.y + 0.052 * least,
      0.024 * least,
      'fill="#5F6D7A" fill-opacity="0.8" letter-spacing="3"',
    ),
    `<rect x="${sealX}" y="${sealY}" width="${seal}" height="${seal}" rx="${Math.round(0.2 * seal)}" fill="#BC9A5C"/>`,
    `<circle cx="${sealX + seal / 2}" cy="${sealY + seal / 2}" r="${Math.max(3, Math.round(0.14 * seal))}" `,
    'fill="#F4F0E6"/></svg>',
  ].join('')
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`
}
