// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, it, vi } from 'vitest'
import { Form } from './Form'

afterEach(() => {
  vi.restoreAllMocks()
})

function openForm(Control: 'input' | 'button') {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const show = (disabled: boolean) =>
    act(() =>
      root.render(
        <Form onSubmit={() => {}}>
          <Control disabled={disabled} />
        </Form>,
      ),
    )
  show(false)
  const control = document.querySelector(Control) as HTMLElement
  control.focus()
  const focus = vi.spyOn(control, 'focus')
  // So it is in Firefox while a date is typed, and everywhere while a field is locked.
  vi.spyOn(document, 'activeElement', 'get').mockReturnValue(document.body)
  return { show, focus }
}

it('gives a field the focus back once it is free again, and at no other time', () => {
  const { show, focus } = openForm('input')
  show(false)
  expect(focus).toHaveBeenCalledTimes(0)
  show(true)
  show(false)
  expect(focus).toHaveBeenCalledTimes(1)
})

it('puts no button under a key that scrolls', () => {
  const { show, focus } = openForm('button')
  show(true)
  document.dispatchEvent(new KeyboardEvent('keydown', { key: ' ' }))
  show(false)
  expect(focus).not.toHaveBeenCalled()
})
