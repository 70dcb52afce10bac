// @vitest-environment jsdom
import { useState } from 'react'
import { expect, it } from 'vitest'
import { openTestPart } from '../../../../testing/openTestPart'
import { ConfirmDialog } from './ConfirmDialog'

/** Rows that are gone as soon as the question is answered, or after the list was read again. */
function List({ delayMs }: { readonly delayMs: number }) {
  const [rows, setRows] = useState(['甲', '乙', '丙'])
  const [asked, ask] = useState<string | null>(null)
  const remove = () => setRows(rows => rows.filter(row => row !== asked))
  const confirm = () => {
    if (delayMs > 0) setTimeout(remove, delayMs)
    else remove()
    ask(null)
  }
  return (
    <div className="qc-screen">
      {rows.map(row => (
        <p key={row}>
          {row}
          <button type="button" onClick={() => ask(row)}>
            删除{row}
          </button>
        </p>
      ))}
      <ConfirmDialog
        open={asked !== null}
        title="?"
        message=""
        onConfirm={confirm}
        onCancel={() => ask(null)}
      />
    </div>
  )
}

it.each([
  ['at once', 0, '甲', '乙删除乙'],
  ['later', 200, '甲', '乙删除乙'],
  ['at once, as the last', 0, '丙', '乙删除乙'],
])('leaves the focus with the neighbour of what is gone %s', async (_, delayMs, row, neighbour) => {
  const page = await openTestPart(<List delayMs={delayMs} />, {})
  page.find(`删除${row}`).focus()
  await page.click(`删除${row}`)
  await page.click('确认')
  await page.until(() => document.activeElement?.textContent === neighbour)
  expect(page.has(`删除${row}`)).toBe(false)
})
