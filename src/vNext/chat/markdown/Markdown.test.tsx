// @vitest-environment jsdom
import { act } from 'react'
import { beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { click, has, press } from '../../testing/gestures'
import { openTestPart, type TestPage } from '../../testing/openTestPart'
import { loadDiagramRenderer } from './diagramRenderer'
import { Markdown } from './Markdown'
import { formulaRenderer, highlighter } from './tools'

vi.mock('./diagramRenderer', () => ({ loadDiagramRenderer: vi.fn() }))

beforeAll(() => Promise.all([formulaRenderer.load(), highlighter.load()]))

let page: TestPage
let host: HTMLElement

beforeEach(async () => {
  page = await openTestPart(null)
  host = page.element
})

const show = (content: string, generating = false) =>
  page.show(<Markdown content={content} generating={generating} />)

describe('links and images', () => {
  it('open web pages outside the app and never run script', async () => {
    const open = vi.spyOn(window, 'open').mockReturnValue(null)
    await show('[a](HTTPS://a.cn/) [b](javascript:alert(1)) [c](mailto:c@c.cn) ![d](data:text/html,x)')
    const links = [...host.querySelectorAll('a')]
    expect(links.map(({ textContent }) => textContent)).toEqual(['a', 'c'])
    expect(links[1]?.rel).toContain('noreferrer')
    await act(async () => links[0]?.click())
    expect(open.mock.calls[0]?.[0]).toBe('https://a.cn/')
  })

  it('are fetched from outside only when asked for: their address can carry words of the conversation', async () => {
    await show('![a](data:image/png;base64,AA) ![b](/b.png) ![](https://c.cn/c?q=word) ![](//d.cn/d.png)')
    const own = Array.from(host.querySelectorAll('img'), image => image.getAttribute('src'))
    expect(own).toEqual(['data:image/png;base64,AA', '/b.png'])
    expect(host.querySelector('img')?.getAttribute('referrerpolicy')).toBe('no-referrer')
    expect(has('显示来自 d.cn 的图片')).toBe(true)
    await click('显示来自 c.cn 的图片')
    expect(host.querySelectorAll('iframe')).toHaveLength(2)
  })
})

it('draws a formula without the label that names it', async () => {
  await show(String.raw`$x\label{eq:a}$`)
  expect(host.querySelector('.katex-html')?.textContent).toBe('x')
})

it('draws formulas, but none that defines commands: those could write themselves for ever', async () => {
  await show(String.raw`$\def\arraystretch{1.5}x$ $\def\a#1;{\a#1#1;}\a x;$`)
  expect(host.querySelectorAll('.katex')).toHaveLength(1)
  expect(host.querySelector('code')?.textContent).toContain(String.raw`\def\a`)
})

describe('a copied part', () => {
  // What has no layout has no lines.
  beforeAll(() => Object.defineProperty(HTMLElement.prototype, 'innerText', { value: '' }))

  const copyFrom = (start: Node | undefined, end: Node) => {
    getSelection()?.setBaseAndExtent(start ?? host, 0, end, end.childNodes.length)
    const copied = new Map<string, string>()
    const clipboardData = { setData: (type: string, data: string) => copied.set(type, data) }
    start?.dispatchEvent(Object.assign(new Event('copy', { bubbles: true }), { clipboardData }))
    return copied.get('text/html')
  }

  it('has the source of its formulas, also of one that is selected in part', async () => {
    await show('设 $x^2$，\n\n则 $$y$$ 为 1')
    const html = copyFrom(host.querySelectorAll('.katex-html')[0], host)
    expect(html?.replace(/<[^>]*>/g, '')).toBe('$x^2$，则 $$y$$ 为 1')
  })

  it('keeps its rows in a table, and loads no frame anew', async () => {
    await show('| a | b |\n|-|-|\n| $c$ | ![](https://d.cn/e.png) |\n| f | g |')
    await click('显示来自 d.cn 的图片')
    const [row, last] = host.querySelectorAll('tbody tr')
    const html = copyFrom(row, last ?? host)
    expect(html).toMatch(/^<table><tbody><tr>.*\$c\$/)
    expect(html).not.toContain('iframe')
  })
})

describe('drawings', () => {
  it('wait for their end, and are code if it never comes', async () => {
    const text = '```svg\n<svg><path d="M0 0"/>'
    await show(text, true)
    expect(host.textContent).toContain('示意图绘制中…')
    await show(text)
    expect(host.querySelector('.qc-code code')?.textContent).toContain('<svg>')
    expect(has('预览')).toBe(true)
    // A remark within it may name its tag. What follows it shows that it is whole.
    await show('```svg\n<svg><!-- <svg> --><path d="M0 0"/></svg>\n```\n\na', true)
    expect(host.querySelector('.md-svgcard path')).not.toBeNull()
  })

  it('are enlarged and closed with Escape', async () => {
    await show('a <svg viewBox="0 0 1 1"><path d="M0 0"/></svg>')
    await click('点击放大图表')
    expect(document.querySelector('[role=dialog] svg')).not.toBeNull()
    await press('Escape')
    expect(document.querySelector('[role=dialog]')).toBeNull()
  })
})

describe('code', () => {
  it('offers its preview once complete, in a frame that may run scripts and nothing else', async () => {
    await show('```html\n<b>x</b>\n```', true)
    expect(has('预览')).toBe(false)
    await show('```html\n<b>x</b>\n```')
    await click('预览')
    const frame = document.querySelector('iframe')
    if (!frame?.contentWindow) throw new Error('no preview')
    const handed = vi.spyOn(frame.contentWindow, 'postMessage').mockReturnValue()
    await act(async () => frame.dispatchEvent(new Event('load')))
    await act(async () => frame.dispatchEvent(new Event('load')))
    expect([frame.getAttribute('sandbox'), handed.mock.calls]).toEqual([
      'allow-scripts',
      [['<b>x</b>\n', '*']],
    ])
  })

  it('says for a moment whether it was copied', async () => {
    vi.useFakeTimers()
    const writeText = vi.fn().mockResolvedValueOnce(undefined).mockRejectedValue(new Error())
    Object.assign(navigator, { clipboard: { writeText } })
    await show('```js\nlet a\n```')
    await click('复制')
    expect(writeText).toHaveBeenCalledWith('let a')
    expect(has('已复制')).toBe(true)
    await act(async () => vi.advanceTimersByTime(1500))
    await click('复制')
    expect(has('复制失败，请长按选择')).toBe(true)
    vi.useRealTimers()
  })
})

describe('diagrams', () => {
  it('are drawn after the stream, and a late result of an older source is dropped', async () => {
    const finish: ((svg: string) => void)[] = []
    const render = vi.fn(() => new Promise<string>(resolve => finish.push(resolve)))
    vi.mocked(loadDiagramRenderer).mockResolvedValue(render)
    await show('```mermaid\nA\n```', true)
    expect(render).not.toHaveBeenCalled()
    await show('```mermaid\nA\n```')
    await show('```mermaid\nB\n```')
    await act(async () => finish[1]?.('<svg id="b"></svg>'))
    await act(async () => finish[0]?.('<svg id="a"></svg>'))
    expect(host.querySelector('svg')?.id).toBe('b')
  })

  it('show their source if it cannot be drawn', async () => {
    vi.mocked(loadDiagramRenderer).mockResolvedValue(() => Promise.reject(new Error()))
    await show('```mermaid\nnonsense\n```')
    expect(host.querySelector('pre')?.textContent).toBe('nonsense')
  })
})
