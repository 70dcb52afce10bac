export const IMAGE_SIZES = [
  { id: '1024x1024', label: '方形', hint: '1024×1024' },
  { id: '1024x768', label: '横幅', hint: '1024×768' },
  { id: '768x1024', label: '竖幅', hint: '768×1024' },
] as const

export type ImageSize = (typeof IMAGE_SIZES)[number]['id']

export const IMAGE_COUNTS = [1, 2, 3, 4] as const
export type ImageCount = (typeof IMAGE_COUNTS)[number]

export const isImageSize = (value: unknown): value is ImageSize => IMAGE_SIZES.some(({ id }) => id === value)
export const isImageCount = (value: unknown): value is ImageCount =>
  IMAGE_COUNTS.some(count => count === value)

export interface Measures {
  readonly width: number
  readonly height: number
}

/** The offered size whose shape comes closest to a picture's. */
export function nearestImageSize({ width, height }: Measures): ImageSize {
  const distance = (id: ImageSize) => {
    const [sizeWidth = 1, sizeHeight = 1] = id.split('x').map(Number)
    return Math.abs(sizeWidth / sizeHeight - width / height)
  }
  return IMAGE_SIZES.reduce<ImageSize>(
    (nearest, { id }) => (distance(id) < distance(nearest) ? id : nearest),
    IMAGE_SIZES[0].id,
  )
}
