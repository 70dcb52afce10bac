import { expect, it } from 'vitest'
import { placeCoachBubble } from './placeCoachBubble'

const PHONE = { width: 390, height: 800 }
const BUBBLE = { width: 300, height: 80 }
const at = (left: number, top: number, width: number, height: number) => ({ left, top, width, height })

it.each([
  [
    'below a control in the upper half',
    at(170, 100, 50, 40),
    'auto',
    { left: 45, top: 149, side: 'below', half: 'upper' },
  ],
  [
    'in the lower half, though below a control of the upper one',
    at(45, 200, 300, 190),
    'auto',
    { top: 399, half: 'lower' },
  ],
  ['above one in the lower half', at(170, 700, 50, 40), 'auto', { left: 45, top: 611, side: 'above' }],
  ['on the other side where there is no room', at(170, 20, 50, 40), 'above', { top: 69, side: 'below' }],
  ['inside the screen, its arrow on the control', at(340, 700, 40, 40), 'above', { left: 82, arrow: 273 }],
  ['with the arrow clear of its corner', at(0, 700, 10, 40), 'above', { left: 8, arrow: 12 }],
  ['beside a control that fills the height', at(0, 10, 60, 780), 'auto', { left: 69, top: 712, arrow: null }],
  ['on the roomier side of it', at(330, 10, 60, 780), 'above', { left: 21, top: 8, arrow: null }],
] as const)('places the bubble %s', (_, anchor, placement, expected) => {
  expect(placeCoachBubble(anchor, BUBBLE, PHONE, placement, 8, 9)).toMatchObject(expected)
})
