// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, it, vi } from 'vitest'
import { buildDiagnosticsReport } from '../../core/diagnostics/log'
import { LazyMarkdown } from '../LazyMarkdown'

const renderer = vi.hoisted(() => ({ isBroken: true }))
vi.mock('./Markdown', () => ({
  Markdown: ({ content }: { content: string }) => {
    if (renderer.isBroken) throw new Error('no grammar')
    return <b>{content}</b>
  },
}))

it('stays readable when the renderer fails, and later answers try again', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const host = document.createElement('div')
  const root = createRoot(host, { onCaughtError: () => undefined })
  await act(async () => root.render(<LazyMarkdown key="1" content="**a**" generating={false} />))
  expect(host.innerHTML).toBe('<div class="md-body qc-md-plain">**a**</div>')
  expect(buildDiagnosticsReport()).toContain('正文渲染管线加载失败，已降级纯文本：no grammar')

  renderer.isBroken = false
  await act(async () => root.render(<LazyMarkdown key="2" content="b" generating={false} />))
  expect(host.innerHTML).toBe('<b>b</b>')
  await act(async () => root.unmount())
})
