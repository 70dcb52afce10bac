// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, it, vi } from 'vitest'
import { Form } from './Form'

it('gives a field the focus back once it is free again, and at no other time', () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const show = (disabled: boolean) =>
    act(() =>
      root.render(
        <Form onSubmit={() => {}}>
          <input disabled={disabled} />
        </Form>,
      ),
    )
  show(false)
  const field = document.querySelector('input') as HTMLInputElement
  field.focus()
  const focus = vi.spyOn(field, 'focus')
  // So it is in Firefox while a date is typed, and everywhere while a field is locked.
  vi.spyOn(document, 'activeElement', 'get').mockReturnValue(document.body)

  show(false)
  expect(focus).toHaveBeenCalledTimes(0)
  show(true)
  show(false)
  expect(focus).toHaveBeenCalledTimes(1)
})
