// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { type Answer, laterAnswer, openTestPart } from '../../testing/openTestPart'
import { roleCard } from '../../testing/records/roleCards'
import { FavoriteButton } from './FavoriteButton'
import { type CardFavor, useCardFavorites } from './useCardFavorites'

const CARDS = [roleCard({ id: 'a', name: '沈渡', favorited: false, favoriteCount: 0 })]

function Hearts() {
  const { merge, toggle } = useCardFavorites()
  return merge(CARDS).map(card => (
    <p key={card.id}>
      <FavoriteButton card={card} onFav={toggle} />
      {card.favoriteCount}
    </p>
  ))
}

async function openHearts() {
  const answers: Answer<CardFavor>[] = []
  const favorite = vi.fn((_id: string, _on: boolean) => {
    const answer = laterAnswer<CardFavor>()
    answers.push(answer)
    return answer.promise
  })
  const page = await openTestPart(<Hearts />, { roleplay: { favorite } })
  const heart = () => `${page.find('button').getAttribute('aria-pressed')} ${page.text()}`
  const answer = (favorited: boolean, favoriteCount: number) =>
    page.perform(() => answers.at(-1)?.resolve({ favorited, favoriteCount }))
  const fail = () => page.perform(() => answers.at(-1)?.reject(new Error('offline')))
  return { ...page, favorite, heart, answer, fail }
}

it('answers at once and goes back when the backend does not follow', async () => {
  const { click, heart, answer, fail, toasts } = await openHearts()
  await click('收藏 沈渡')
  expect(heart()).toBe('true 1')
  await fail()
  expect([heart(), toasts()]).toEqual(['false 0', ['收藏失败，请重试']])
  await click('收藏 沈渡')
  await answer(true, 9)
  expect(heart()).toBe('true 9')
})

it('lets the last of quick taps win, one request after the other', async () => {
  const { click, heart, answer, favorite } = await openHearts()
  await click('收藏 沈渡')
  await click('取消收藏 沈渡')
  expect([heart(), favorite.mock.calls]).toEqual(['false 0', [['a', true]]])
  await answer(true, 1)
  expect([heart(), favorite.mock.calls.at(-1)]).toEqual(['false 0', ['a', false]])
  await answer(false, 0)
  expect([heart(), favorite.mock.calls.length]).toEqual(['false 0', 2])
})

it('a heart that is on its way shows in the next hall as well, and what became of it', async () => {
  const { click, heart, show, fail } = await openHearts()
  await click('收藏 沈渡')
  await show(null)
  await show(<Hearts />)
  expect(heart()).toBe('true 1')
  await fail()
  expect(heart()).toBe('false 0')
})
