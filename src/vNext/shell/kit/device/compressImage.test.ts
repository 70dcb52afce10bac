/*
 * Pins the scaling at the default limit and the byte count for each length of base64 padding.
 */
import { expect, it } from 'vitest'
import { dataUrlByteLength, fitWithinMaxSide } from './compressImage'

it.each([
  [8000, 2000, 1280, 320],
  [1, 5000, 1, 1280],
  [1280, 900, 1280, 900],
])('%d × %d becomes %d × %d', (width, height, fitWidth, fitHeight) => {
  expect(fitWithinMaxSide(width, height)).toEqual({ width: fitWidth, height: fitHeight })
})

// The four texts give 0, 2, 1 and 0 padding signs in turn.
it.each(['', 'a', 'ab', 'abc'])('counts the bytes of "%s"', text => {
  expect(dataUrlByteLength(`data:text/plain;base64,${btoa(text)}`)).toBe(text.length)
})
