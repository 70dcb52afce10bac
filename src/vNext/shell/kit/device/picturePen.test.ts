// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { picturePen } from './picturePen'

it('refuses invented pixels, but not a little noise', () => {
  const draw = (...pixel: number[]) => {
    const pen = { fillRect: vi.fn(), getImageData: () => ({ data: Uint8ClampedArray.from(pixel) }) }
    vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(pen as never)
    return () => picturePen(document.createElement('canvas'))
  }
  expect(draw(0, 1, 0, 255)).not.toThrow()
  expect(draw(225, 3, 138, 67)).toThrow('隐私保护')
})
