// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { openTestPart } from '../../../testing/openTestPart'
import { Select } from './Select'

/**
 * Values run from "0" to "449", more than Select renders at first.
 */
const options = Array.from({ length: 450 }, (_, index) => ({ value: `${index}`, label: `Model ${index}` }))

it('shows what is chosen before a long list is there, and offers all of it to whoever turns to it', async () => {
  const onChange = vi.fn()
  const page = await openTestPart(
    <Select aria-label="model" value="440" options={options} onChange={onChange} />,
  )
  const select = page.find('model') as HTMLSelectElement
  expect(select.options.length).toBeLessThan(options.length)
  // The chosen one lies near the end of the list, yet its label must show rather than that of the
  // first option.
  expect(select.selectedOptions[0]?.text).toBe('Model 440')

  await page.perform(() => select.focus())
  // Comparing the whole list also proves that no extra option for the chosen value is left over.
  expect([...select.options].map(({ text }) => text)).toEqual(options.map(({ label }) => label))
  expect(select.value).toBe('440')
  await page.perform(() => {
    // Setting the value from code fires no event, so the change is dispatched by hand.
    select.value = '449'
    select.dispatchEvent(new Event('change', { bubbles: true }))
  })
  expect(onChange).toHaveBeenCalledExactlyOnceWith('449')
})
