// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { readKept } from '../shell/kit/data/keptViews'
import { presentEntry } from '../shell/kit/routing/historyEntry'
import { navigateTo, replaceRoute } from '../shell/kit/routing/route'
import { HALL_SPACE } from './hall/space'
import { leaveTavern } from './tavernDoor'

const shownSpace = () => readKept({ userId: 'u1', entryId: presentEntry().id, name: HALL_SPACE })

it('leads back to the hall as it was left, else to the hall of the card', async () => {
  replaceRoute('/roles')
  const hall = presentEntry().id
  navigateTo('/tavern')
  presentEntry()
  leaveTavern('u1', { type: 'character' })
  await vi.waitFor(() => expect(location.hash).toBe('#/roles'))
  expect(presentEntry().id).toBe(hall)

  replaceRoute('/chat')
  navigateTo('/tavern')
  leaveTavern('u1', { type: 'character' })
  expect([location.hash, shownSpace()]).toEqual(['#/roles', 'roles'])
  expect(presentEntry().id).not.toBe(hall)
})
