import { expect, it } from 'vitest'
import type { GalleryImage } from '../../core/api/types'
import { galleryImage } from '../../testing/records/works'
import { relayWorks } from './relayWorks'

const NOW = Date.now()
const image = (id: string, vary: Partial<GalleryImage> = {}) =>
  galleryImage({ id, expiresAt: new Date(NOW + 3_600_000).toISOString(), ...vary })

it('shows each picture once, in its newest form, while it is kept', () => {
  const edited = image('edited')
  const finished = image('finished', { sourceImageId: 'edited' })
  const plain = image('plain')
  const plainSynced = { ...plain, syncedAt: 'now' }
  const shown = relayWorks({
    current: [image('current')],
    earlier: [image('earlier'), edited],
    listed: [
      image('current'),
      image('earlier'),
      plain,
      image('removed'),
      image('over', { expiresAt: new Date(NOW).toISOString() }),
      // Synced on another device: the copy and its source are both listed.
      image('copy', { sourceImageId: 'source' }),
      image('source'),
    ],
    removedIds: new Set(['removed']),
    synced: new Map([
      ['edited', finished],
      ['finished', finished],
      ['plain', plainSynced],
    ]),
    now: NOW,
  })
  expect(shown.map(({ id }) => id)).toEqual(['earlier', 'finished', 'plain', 'copy'])
  expect(shown[2]).toBe(plainSynced)
})
