// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { demoAuthResult, demoUser } from '../../../core/demo/session'
import { openTestPart } from '../../../testing/openTestPart'
import { useIssued } from './useIssued'

/**
 * A button that shows a code or 无 and flips between the two drives `useIssued` through remounts
 * and changes of user, to see what the memory behind it still holds.
 */
function Codes() {
  const [codes, setCodes] = useIssued<string>('codes')
  return (
    <button type="button" onClick={() => setCodes(codes ? null : 'QC-1')}>
      {codes ?? '无'}
    </button>
  )
}

it('what is shown once outlives the page until it is saved, and is nobody else’s', async () => {
  const page = await openTestPart(<Codes />)
  const signInAs = (id: string) =>
    page.perform(() => page.session.save({ ...demoAuthResult, user: { ...demoUser, id } }))
  const openAgain = async () => {
    await page.show(null)
    await page.show(<Codes />)
    return page.text()
  }
  await page.click('button')
  expect(await openAgain()).toBe('QC-1')
  await signInAs('other')
  expect(await openAgain()).toBe('无')
  // Opening as 'other' has replaced the first user's map, so the button is at 无 again: one click
  // puts the code in, the next takes it out.
  await signInAs(demoUser.id)
  await page.click('button')
  await page.click('button')
  expect(await openAgain()).toBe('无')
})
