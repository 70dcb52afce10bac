// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { openTestPart } from '../../testing/openTestPart'
import { ConversationPickerSheet } from './ConversationPickerSheet'
import { CopyPromptButton } from './CopyPromptButton'
import { ReferenceImageSlot } from './ReferenceImageSlot'

const noop = () => {}

it('lists the conversations anew with each opening, and takes nothing while a picture is on its way', async () => {
  let loads = 0
  const list = async () => {
    loads += 1
    return { items: [], nextCursor: null }
  }
  const events: string[] = []
  const sheet = (open: boolean, busyId: string | null = null) => (
    <section className="qc-screen">
      <ConversationPickerSheet
        open={open}
        busyId={busyId}
        onPick={picked => events.push(picked?.id ?? 'new')}
        onClose={() => events.push('closed')}
      />
    </section>
  )
  const part = await openTestPart(sheet(true), { conversations: { list } })
  await part.until('还没有对话，选「新对话」即可开始')
  await part.show(sheet(false))
  await part.show(sheet(true))
  await part.until(() => loads === 2)

  await part.show(sheet(true, 'new'))
  await part.click('新对话')
  await part.press('Escape')
  expect(events).toEqual([])
  await part.show(sheet(true))
  await part.click('新对话')
  expect(events).toEqual(['new'])
})

it('reports the same reference picture as often as it is chosen, and offers nothing while busy', async () => {
  const files: File[] = []
  const slot = (busy = false) => (
    <ReferenceImageSlot
      label="参考图"
      dataUrl="data:,"
      busy={busy}
      onPick={file => files.push(file)}
      onRemove={noop}
    />
  )
  const part = await openTestPart(slot())
  const input = part.element.querySelector('input')
  if (!input) throw new Error('The slot has no file input')
  const file = new File(['a'], 'a.png')
  for (const chosen of [[file], [], [file]]) {
    Object.defineProperty(input, 'files', { value: chosen, configurable: true })
    await part.perform(() => input.dispatchEvent(new Event('change', { bubbles: true })))
  }
  expect(files).toEqual([file, file])
  expect(part.has('移除参考图')).toBe(true)
  await part.show(slot(true))
  expect(part.element.querySelector('button')).toBeNull()
})

it('does not claim to have copied nothing', async () => {
  const part = await openTestPart(<CopyPromptButton prompt="" />)
  await part.click('复制描述')
  expect(part.toasts()).toEqual(['复制失败，请长按选择复制'])
})
