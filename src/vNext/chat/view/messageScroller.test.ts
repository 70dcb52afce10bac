// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ChatItem } from '../../core/api/types'
import { createMessageScroller, type MessageScroller } from './messageScroller'

const VIEW = 600
const item: ChatItem = { id: 'm', role: 'user', content: '', status: 'completed', createdAt: '' }
const answer: ChatItem = { ...item, id: 'answer', role: 'assistant', status: 'streaming' }

let region: HTMLElement
let viewHeight: number
let contentHeight: number
/** How far Safari lets the view go past its end. */
let bounce: number
let scroller: MessageScroller
let tellOfResize: () => void

beforeEach(() => {
  vi.stubGlobal('CSS', { escape: (text: string) => text })
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(listener: () => void) {
        tellOfResize = listener
      }
      observe() {}
      disconnect() {}
    },
  )
  viewHeight = VIEW
  contentHeight = 1000
  bounce = 0
  let top = 0
  region = document.createElement('div')
  Object.defineProperties(region, {
    clientHeight: { get: () => viewHeight },
    scrollHeight: { get: () => contentHeight },
    scrollTop: {
      get: () => top + bounce,
      set: (wanted: number) => {
        top = Math.max(0, Math.min(wanted, contentHeight - viewHeight))
      },
    },
  })
  scroller = createMessageScroller(region, () => {})
  scroller.follow([item])
  region.dispatchEvent(new Event('scroll'))
})
afterEach(() => {
  scroller.stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function grow(height: number) {
  contentHeight += height
  tellOfResize()
}

function showRow(id: string, top: number) {
  const row = region.appendChild(document.createElement('div'))
  row.dataset.mid = id
  row.getBoundingClientRect = () => new DOMRect(0, top - region.scrollTop)
}

it('stays at the end while late content takes its room, also when the browser holds the text in place', () => {
  expect(region.scrollTop).toBe(400)
  contentHeight += 500
  region.scrollTop += 100
  region.dispatchEvent(new Event('scroll'))
  tellOfResize()
  expect(region.scrollTop).toBe(900)
})

it('brings what ends an answer into view, as far as the first line of the answer stays there', () => {
  showRow('answer', 900)
  contentHeight = 1200
  scroller.follow([item, answer])
  expect(region.scrollTop).toBe(600)
  contentHeight = 1350
  scroller.follow([item, { ...answer, status: 'completed' }])
  expect(region.scrollTop).toBe(750)
  grow(500)
  expect(region.scrollTop).toBe(892)
})

it('stays at the end when the view becomes shorter, though the browser scrolls, too', () => {
  viewHeight -= 300
  region.scrollTop += 50
  region.dispatchEvent(new Event('scroll'))
  tellOfResize()
  expect(region.scrollTop).toBe(700)
  grow(500)
  expect(region.scrollTop).toBe(1200)
})

const tell = (...events: Event[]) => {
  for (const event of events) region.dispatchEvent(event)
}
const touch = (type: string, clientY: number) =>
  Object.defineProperty(new TouchEvent(type), 'touches', { value: [{ clientY }] })

it.each([
  {
    by: 'wheel',
    goOn: () => tell(new WheelEvent('wheel', { deltaY: 30 })),
    turnBack: () => tell(new WheelEvent('wheel', { deltaY: -30 })),
  },
  {
    by: 'finger',
    goOn() {
      tell(touch('touchstart', 300), touch('touchmove', 270))
      for (bounce of [40, 0]) tell(new Event('scroll'))
    },
    turnBack: () => tell(touch('touchmove', 300)),
  },
  {
    by: 'key',
    goOn: () => tell(new KeyboardEvent('keydown', { key: 'End' })),
    turnBack: () => tell(new KeyboardEvent('keydown', { key: 'PageUp' })),
  },
  {
    by: 'scroll bar',
    goOn: () => tell(new Event('pointerdown')),
    turnBack: () => tell(new Event('scroll')),
  },
])(
  'stays with the last words once the end was asked for, until its reader turns back by $by',
  ({ goOn, turnBack }) => {
    vi.stubGlobal('matchMedia', () => ({ matches: true }))
    showRow('answer', 900)
    const say = (height: number) => {
      contentHeight += height
      scroller.follow([item, answer])
      tellOfResize()
      tell(new Event('scroll'))
      return region.scrollTop
    }
    say(1000)
    expect(say(1000)).toBe(892)
    scroller.toEnd()
    expect(say(100)).toBe(3100 - VIEW)
    goOn()
    expect(say(100)).toBe(3200 - VIEW)
    region.scrollTop -= 30
    turnBack()
    expect(say(100)).toBe(3170 - VIEW)
  },
)

it.each([
  ['goes on to the end that moved off while the view glided there', () => {}],
  ['does so, too, when a key is pressed on the way', () => region.dispatchEvent(new Event('keydown'))],
])('%s, and stays with it', (_, meanwhile) => {
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
  region.scrollTo = vi.fn()
  showRow('answer', 900)
  contentHeight = 2200
  scroller.follow([item, answer])
  scroller.toEnd()
  const glideBy = (px: number) => {
    region.scrollTop += px
    region.dispatchEvent(new Event('scroll'))
  }
  glideBy(300)
  meanwhile()
  glideBy(300)
  grow(900)
  glideBy(106)
  expect(region.scrollTop).toBe(3100 - VIEW)
  // What the browser still tells of the glide is not its reader's scrolling.
  region.dispatchEvent(new Event('scroll'))
  contentHeight += 100
  scroller.follow([item, answer])
  expect(region.scrollTop).toBe(3200 - VIEW)
})

it('follows the answer after a glide whose way became shorter', () => {
  vi.useFakeTimers()
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
  region.scrollTo = vi.fn()
  showRow('answer', 900)
  contentHeight = 2200
  scroller.follow([item, answer])
  scroller.toEnd()
  // What was out of sight is laid out now, and smaller than it seemed.
  contentHeight = 1900
  region.scrollTop = 1300
  region.dispatchEvent(new Event('scroll'))
  vi.advanceTimersByTime(300)
  contentHeight = 2000
  scroller.follow([item, answer])
  expect(region.scrollTop).toBe(2000 - VIEW)
})

it.each([
  ['takes its reader along when older messages come in above', 0],
  ['but not once more where the browser has done so', 800],
])('%s', (_, byBrowser) => {
  const rowTops = { old: 500, new: 0 }
  const add = (id: 'old' | 'new') => {
    const row = document.createElement('div')
    row.dataset.mid = id
    row.getBoundingClientRect = () => new DOMRect(0, rowTops[id] - region.scrollTop)
    region.prepend(row)
  }
  add('old')
  region.dispatchEvent(new WheelEvent('wheel', { deltaY: -300 }))
  region.scrollTop = 100
  region.dispatchEvent(new Event('scroll'))

  add('new')
  rowTops.old += 800
  scroller.follow([{ ...item, id: 'new' }, item])
  contentHeight += 800
  region.scrollTop += byBrowser
  tellOfResize()
  expect(region.scrollTop).toBe(900)
})

it.each([
  ['somebody scrolls', () => region.dispatchEvent(new WheelEvent('wheel', { deltaY: 30 }))],
  [
    "the browser's own search leads elsewhere",
    () => {
      region.dispatchEvent(new Event('scroll'))
      region.scrollTop -= 1500
      region.dispatchEvent(new Event('scroll'))
    },
  ],
])('holds a message that was looked for in its place, until %s', (_, leave) => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  contentHeight = 9000
  let top = 3000
  const row = document.createElement('div')
  row.getBoundingClientRect = () => new DOMRect(0, top - region.scrollTop)
  region.append(row)
  const drawAbove = () => {
    top += 400
    grow(400)
    return region.scrollTop
  }
  scroller.toRow(row, 60)
  expect(region.scrollTop).toBe(2940)
  expect(drawAbove()).toBe(3340)
  leave()
  const { scrollTop } = region
  expect(drawAbove()).toBe(scrollTop)
})

it('keeps the room of thoughts that fold away, though the first words seem taller than they are', () => {
  const list = region.appendChild(document.createElement('div'))
  list.className = 'qc-chat-col'
  Object.defineProperty(list, 'offsetHeight', { get: () => contentHeight - 100 })
  showRow('answer', 900)
  scroller.follow([item, answer])
  contentHeight = 1600
  scroller.follow([item, { ...answer, content: '从' }])
  expect(list.style.minHeight).toBe('900px')
})

it('leaves the view alone when a press opens something, or its reader has scrolled away', () => {
  region.click()
  grow(200)
  expect(region.scrollTop).toBe(400)

  scroller.follow([item, { ...item, id: 'n' }])
  region.dispatchEvent(new Event('scroll'))
  region.scrollTop = 100
  region.dispatchEvent(new Event('scroll'))
  grow(200)
  expect(region.scrollTop).toBe(100)
})

it.each([
  ['what is read further up', () => {}],
  ['a message that was looked for', (row: HTMLElement) => scroller.toRow(row, 20)],
])('holds %s while a picture above takes its room, where the browser does not', (_, read) => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  scroller.stop()
  vi.stubGlobal('CSS', { escape: (text: string) => text, supports: () => false })
  region.getBoundingClientRect = () => new DOMRect(0, 0, 300, VIEW)
  scroller = createMessageScroller(region, () => {})
  let top = 320
  const words = document.createElement('p')
  words.getBoundingClientRect = () => new DOMRect(0, top - region.scrollTop, 300, 20)
  const row = region.appendChild(document.createElement('div'))
  row.dataset.mid = 'read'
  row.getBoundingClientRect = words.getBoundingClientRect
  row.append(words)
  document.elementsFromPoint = () => [words, row, region]

  region.scrollTop = 300
  read(row)
  region.dispatchEvent(new Event('scroll'))
  top += 250
  grow(250)
  expect(region.scrollTop).toBe(550)
})

it('goes back where the browser throws it to the beginning, and lets its reader go there', () => {
  region.scrollTop = 0
  region.dispatchEvent(new Event('scroll'))
  expect(region.scrollTop).toBe(400)

  region.dispatchEvent(new Event('scroll'))
  region.dispatchEvent(new Event('touchstart'))
  region.scrollTop = 0
  region.dispatchEvent(new Event('scroll'))
  expect(region.scrollTop).toBe(0)
})

it.each([
  ['brings a new chart into view', () => {}, 1292],
  ['but not once its reader has scrolled', () => region.dispatchEvent(new Event('wheel')), 800],
])('%s', (_, meanwhile, expected) => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  showRow('answer', 900)
  scroller.goOn([item, answer])
  scroller.follow([item, answer])
  grow(400)
  const talk: ChatItem[] = [item, { ...answer, status: 'completed' }]
  scroller.follow(talk)
  expect(region.scrollTop).toBe(800)
  meanwhile()
  scroller.showNewChart()
  // Its drawings are there a moment later.
  const chart = region.appendChild(document.createElement('section'))
  chart.className = 'qc-xx-pan'
  chart.getBoundingClientRect = () => new DOMRect(0, 1300 - region.scrollTop)
  grow(900)
  expect(region.scrollTop).toBe(expected)

  // What is said next stands above it, and so does the view.
  chart.getBoundingClientRect = () => new DOMRect(0, 1500 - region.scrollTop)
  grow(200)
  scroller.goOn([...talk, item, { ...answer, id: 'next' }])
  expect(region.scrollTop).toBe(1500 + 42 - VIEW)
})
