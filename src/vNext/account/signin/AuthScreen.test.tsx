// @vitest-environment jsdom
import { useState } from 'react'
import { expect, it } from 'vitest'
import { Field, TextInput } from '../../shell/kit/ui'
import { openTestPart } from '../../testing/openTestPart'
import { AuthScreen, SubmitButton } from './AuthScreen'

let answer = (_fault: string) => {}

function Form() {
  const [fault, setFault] = useState<string>()
  const [isBusy, setBusy] = useState(false)
  answer = fault => {
    setFault(fault)
    setBusy(false)
  }
  return (
    <AuthScreen slogan="" onSubmit={() => setBusy(true)} isBusy={isBusy}>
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
  const { click, find, perform } = await openTestPart(<Form />)
  const button = find('[type=submit]')
  button.focus()
  await click('[type=submit]')
  expect(document.activeElement).toBe(button)
  await perform(() => answer('wrong code'))
  expect(document.activeElement).toBe(find('code'))
})
