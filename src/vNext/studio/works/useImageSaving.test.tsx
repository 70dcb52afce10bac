// @vitest-environment jsdom
import 'fake-indexeddb/auto'
import { it, vi } from 'vitest'
import { openTestPart } from '../../testing/openTestPart'
import { galleryImage } from '../../testing/records/works'
import { useImageSaving } from './useImageSaving'

const [whole, painted] = [galleryImage({ id: 'whole' }), galleryImage({ id: 'painted' })]
const nothing = () => {}

function Saving() {
  const { save, statuses, isUnfinished } = useImageSaving(nothing)
  return (
    <>
      <button type="button" onClick={() => void save([whole], null)}>
        存整图
      </button>
      <button type="button" onClick={() => void save([painted], { base: 'b', overlay: 'o' })}>
        存局部
      </button>
      <p>{[whole, painted].map(({ id }) => `${statuses.get(id)} ${isUnfinished(id)}`).join(', ')}</p>
    </>
  )
}

it('leaves the way to other devices open where this one keeps nothing, but not to half an edit', async () => {
  const content = () => Promise.reject(new Error('offline'))
  const page = await openTestPart(<Saving />, { images: { content } })
  await page.click('存整图')
  await page.click('存局部')
  await page.until('failed false, failed true')

  // A private window refuses whatever is to be stored: another try is of no use.
  const refused = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('', 'DataCloneError')
  })
  await page.click('存整图')
  await page.until('unkept false, failed true')
  refused.mockRestore()
})
