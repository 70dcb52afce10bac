// @vitest-environment jsdom
import { act } from 'react'
import { expect, it, vi } from 'vitest'
import type { Divination, DivinationPayload, RoleCardDetail, TarotReading } from '../../core/api/types'
import { type Answer, laterAnswer, openTestPart } from '../../testing/openTestPart'
import { useDivinationSnapshot } from '../divination'
import { DivinationSnapshot } from './DivinationSnapshot'

const chart = (payload: Partial<DivinationPayload>, draws?: Partial<Divination>) =>
  ({ drawCount: 1, drawLimit: null, payload, ...draws }) as Divination

function State({ id, card, count = 0 }: { id: string; card?: string; count?: number }) {
  const conversation = { id, kind: 'roleplay' as const, ...(card && { characterId: card }) }
  const { kind, snapshot, loading, resolved } = useDivinationSnapshot(conversation, count)
  return [kind, snapshot?.drawCount, loading && 'loading', resolved && 'resolved'].filter(Boolean).join(' ')
}

it('keeps the chart while it is asked for again, and clears it for another conversation', async () => {
  const answers: Answer<Divination>[] = []
  const divination = vi.fn(() => {
    const answer = laterAnswer<Divination>()
    answers.push(answer)
    return answer.promise
  })
  const detail = async (id: string) =>
    ({ id, divinationKind: id === 'plain' ? null : 'tarot' }) as RoleCardDetail
  const page = await openTestPart(null, { roleplay: { detail, divination } }, { strict: true })
  const { text } = page
  const answer = (drawCount: number) => act(async () => answers.at(-1)?.resolve(chart({}, { drawCount })))

  await page.show(<State id="v1" card="t" />)
  expect(text()).toBe('tarot loading resolved')
  await answer(1)
  expect(text()).toBe('tarot 1 resolved')
  await page.show(<State id="v1" card="t" count={1} />)
  expect(text()).toBe('tarot 1 resolved')
  await act(async () => answers.at(-1)?.reject(new Error('offline')))
  expect(text()).toBe('tarot 1 resolved')

  await page.show(<State id="v2" card="t" count={1} />)
  expect(text()).toBe('tarot loading resolved')
  await page.show(<State id="v3" card="plain" />)
  await answer(2)
  expect(text()).toBe('resolved')
  await page.show(<State id="v4" />)
  expect(text()).toBe('resolved')
})

it('has the chart again on the next visit after its card could not be loaded', async () => {
  const detail = vi.fn(async (id: string) => ({ id, divinationKind: 'tarot' }) as RoleCardDetail)
  detail.mockRejectedValueOnce(new Error('offline'))
  const divination = async () => chart({})
  const page = await openTestPart(null, { roleplay: { detail, divination } })
  await page.show(<State id="v1" card="lost" />)
  expect(page.text()).toBe('resolved')
  await page.show(<State key="again" id="v1" card="lost" />)
  expect(page.text()).toBe('tarot 1 resolved')
})

const reading = (seed: string): Partial<TarotReading> => ({
  kind: 'tarot',
  seed,
  question: '',
  cards: [
    { position: '过去', name: '宝剑八', suit: '宝剑', reversed: true, meaning: '松动' },
    { position: '现在', name: '愚者', suit: '大阿卡那', reversed: false, meaning: '上路' },
  ],
})

it('turns cards one by one, tells their meaning at the end and lays a new draw face down', async () => {
  const first = <DivinationSnapshot snapshot={chart(reading('a'), { drawLimit: 3 })} />
  const page = await openTestPart(first, {}, { strict: true })
  const { element } = page
  const names = () => [...element.querySelectorAll('button')].map(card => card.getAttribute('aria-label'))
  expect(element.textContent).toContain('（未记录问题）')
  expect(element.textContent).toContain('还可重抽 2 次。')
  await page.click('li:first-child button')
  expect(names()).toEqual(['过去：宝剑八（逆位）', '翻开现在的牌'])
  expect(element.textContent).toContain('（1/2）')
  await page.click('li:last-child button')
  expect(element.querySelector('.tarot-meanings')?.textContent).toContain('过去 · 宝剑八逆松动')

  await page.show(<DivinationSnapshot snapshot={chart(reading('b'), { drawCount: 4, drawLimit: 3 })} />)
  expect(names()).toEqual(['翻开过去的牌', '翻开现在的牌'])
  expect(element.textContent).toContain('重抽次数已用完。')
})

it.each(['tarot', 'bazi', 'hehun', 'runes'])(
  'draws a %s chart of which only the kind arrived',
  async kind => {
    const snapshot = chart({ kind } as Partial<DivinationPayload>)
    const page = await openTestPart(<DivinationSnapshot snapshot={snapshot} />, {}, { strict: true })
    expect(page.element.querySelector('.qc-xx-pan')).not.toBeNull()
  },
)
