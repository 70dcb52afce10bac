// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, it } from 'vitest'
import { surviveTranslation } from './translatedPage'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
surviveTranslation()

const Price = ({ amount, isPaid }: { amount: number; isPaid: boolean }) => (
  <p>
    价格 {amount} 元{isPaid && <b>已付</b>}
    {!isPaid && '未付'}
  </p>
)

/** Each text in an element of its own, or all that follow each other in one. */
function translatePage(isMerged: boolean): void {
  const texts = [...document.querySelectorAll('p, b')].flatMap(({ childNodes }) =>
    [...childNodes].filter(node => node instanceof Text),
  )
  let last: HTMLElement | undefined
  for (const text of texts) {
    const previous = text.previousSibling
    if (isMerged && last && previous === last) {
      last.append(text.data)
      text.remove()
    } else {
      last = document.createElement('font')
      last.append(text.data)
      text.replaceWith(last)
    }
  }
}

it.each([false, true])('goes on in a page whose texts a translator replaces (merged: %s)', async isMerged => {
  const page = document.body.appendChild(document.createElement('div'))
  const root = createRoot(page)
  const show = (amount: number, isPaid: boolean) =>
    act(async () => root.render(<Price amount={amount} isPaid={isPaid} />))

  await show(10, false)
  for (const [amount, isPaid, shown] of [
    [20, false, '价格 20 元未付'],
    [20, true, '价格 20 元已付'],
    [30, false, '价格 30 元未付'],
  ] as const) {
    await act(async () => translatePage(isMerged))
    expect(page.querySelector('font')).not.toBeNull()
    await show(amount, isPaid)
    expect(page.textContent).toBe(shown)
  }
  await act(async () => root.unmount())
  expect(page.textContent).toBe('')
})
