// @vitest-environment jsdom
import { it } from 'vitest'
import { openTestPart } from '../../testing/openTestPart'
import { useShotLines } from './useShotLines'

function Line() {
  const { lines, addLine } = useShotLines('u')
  return (
    <button type="button" onClick={() => addLine('shot', '到头了')}>
      {lines.shot ?? '无词'}
    </button>
  )
}

it('has the lines of the shots for who comes back once they are filmed', async () => {
  const page = await openTestPart(<Line />)
  await page.click('无词')
  await page.until('到头了')
  await page.show(null)
  await page.show(<Line />)
  await page.until('到头了')
})
