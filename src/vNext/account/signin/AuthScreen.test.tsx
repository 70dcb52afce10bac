// @vitest-environment jsdom
import { act, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, it, onTestFinished } from 'vitest'
import { Field, TextInput } from '../../shell/ui'
import { AuthScreen, SubmitButton } from './AuthScreen'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

let answer = (_fault: string) => {}

function Form() {
  const [fault, setFault] = useState<string>()
  const submit = async () => setFault(await new Promise<string>(resolve => (answer = resolve)))
  return (
    <AuthScreen slogan="" onSubmit={submit}>
      <Field label="name">
        <TextInput value="" onChange={() => {}} />
      </Field>
      <Field label="code" error={fault}>
        <TextInput value="" onChange={() => setFault(undefined)} />
      </Field>
      <SubmitButton label="send" busyText={null} />
    </AuthScreen>
  )
}

it('leads the keyboard to the field that the answer is about', async () => {
  const page = document.body.appendChild(document.createElement('div'))
  const root = createRoot(page)
  onTestFinished(() => act(async () => root.unmount()))
  await act(async () => root.render(<Form />))
  const button = page.querySelector<HTMLButtonElement>('[type=submit]')
  button?.focus()
  await act(async () => button?.click())
  expect(document.activeElement).toBe(button)
  await act(async () => answer('wrong code'))
  expect(document.activeElement).toBe(page.querySelectorAll('input')[1])
})
