// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { demoUser } from '../../core/demo/session'
import { favoriteModelsPrefKey } from '../../core/storage/keys'
import { openTestPart } from '../../testing/openTestPart'
import { usePickerPrefs } from './pickerPrefs'

function Star({ model }: { model: string }) {
  const { toggleFavorite } = usePickerPrefs()
  return (
    <button type="button" onClick={() => toggleFavorite(model)}>
      {model}
    </button>
  )
}

it('adds to the favourites of another tab, which was opened at the same time', async () => {
  const { click } = await openTestPart(
    <>
      <Star model="a" />
      <Star model="b" />
    </>,
  )
  await click('a')
  await click('b')
  const stored = () => localStorage.getItem(favoriteModelsPrefKey(demoUser.id))
  expect(stored()).toBe('["a","b"]')
  await click('a')
  expect(stored()).toBe('["b"]')
})
