import { renderToStaticMarkup } from 'react-dom/server'
import { expect, it } from 'vitest'
import { conversation } from '../../testing/records/conversations'
import { roleCard } from '../../testing/records/roleCards'
import { renderRoleplayEmphasis } from './emphasis'
import { pickFeaturedCards } from './featuredCards'
import { findResumableRoleplay, previewLine } from './resumable'

const guest = (id: string, hasPicture: boolean) =>
  roleCard({ id, avatarUrl: null, portraitUrl: hasPicture ? '/p' : null })

it.each([
  ['one with a picture is no row', [guest('a', true), guest('b', false)], ''],
  ['the first three', ['a', 'b', 'c', 'd', 'e', 'f'].map((id, n) => guest(id, n % 2 === 0)), 'ace'],
  ['no more than three', ['a', 'b', 'c', 'd'].map(id => guest(id, true)), 'abc'],
])('features %s', (_, cards, ids) => {
  expect(
    pickFeaturedCards(cards)
      .map(({ id }) => id)
      .join(''),
  ).toBe(ids)
})

it.each([
  ['*他抬头。*「上来吧」', '<em>他抬头。</em>「上来吧」'],
  ['2 ** 3', '2 ** 3'],
  ['*a\nb*', '*a\nb*'],
  ['*a* b *c*', '<em>a</em> b <em>c</em>'],
  ['<b>', '&lt;b&gt;'],
])('shows %j', (text, html) => {
  expect(renderToStaticMarkup(renderRoleplayEmphasis(text))).toBe(html)
})

it('goes back into the latest story whose card hangs here', () => {
  const story = (id: string, characterId: string, kind: 'roleplay' | 'chat' = 'roleplay') =>
    conversation({ id, kind, characterId })
  const stories = [story('v1', 'own'), story('v2', 'a', 'chat'), story('v3', 'a'), story('v4', 'b')]
  const cards = [guest('b', true), guest('a', true)]
  expect(findResumableRoleplay(stories, cards)).toMatchObject({ conv: { id: 'v3' }, card: { id: 'a' } })
  expect(findResumableRoleplay(undefined, cards)).toBeNull()
  expect(previewLine('**灯**  _还亮着_\n> 吗')).toBe('灯 还亮着 吗')
})
