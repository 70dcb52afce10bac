/*
 * Checks a freshly created demo state for inner consistency: no shared objects, ages counted from
 * creation, references that resolve, and figures that agree between reports. The tests read one
 * state built at NOW and must leave it unchanged, since they share it. The last test covers group
 * prices on a model taken from that state.
 */
import { describe, expect, it } from 'vitest'
import { dataUrlToBlob } from '../engine/blobs'
import { mediaFile } from '../media/clip'
import { DEMO_VOICE_CLIP } from '../media/tone'
import { createDemoState } from './create'
import { priceForGroup } from './groupPrices'

const NOW = Date.parse('2026-09-15T10:00:00+08:00')
const state = createDemoState(NOW)
const hoursFromNow = (time = '') => (Date.parse(time) - NOW) / 3_600_000
const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0)

/** Every record, list, map and set that can be reached, as often as it can be reached. */
function partsOf(value: unknown): object[] {
  if (typeof value !== 'object' || value === null) return []
  // A map spreads into [key, value] pairs; flat() takes keys and values out, so the temporary
  // pairs are not counted as parts.
  const children = value instanceof Map || value instanceof Set ? [...value].flat() : Object.values(value)
  // An object reached by two paths is listed twice, which the size comparison below relies on.
  // With a cycle the recursion would not end.
  return [value, ...children.flatMap(partsOf)]
}

describe('the demo world', () => {
  it('shares nothing with another one, nor between its records', () => {
    const parts = [...partsOf(state), ...partsOf(createDemoState(NOW))]
    expect(new Set(parts).size).toBe(parts.length)
  })

  it('counts the age of young records from its creation', () => {
    expect(state.gallery.map(({ expiresAt }) => hoursFromNow(expiresAt))).toEqual([0.6, 58, 5])
    expect(state.userRechargeOrders.map(({ createdAt }) => hoursFromNow(createdAt))).toEqual([
      -2, -30, -96, -192,
    ])
    // The digits of the order number repeat the creation time in UTC+8: two hours before 10:00
    // gives 20260915080000.
    expect(state.userRechargeOrders[0]?.orderNo).toBe('QC20260915080000A1B2')
    // Minutes are compared loosely because dividing into hours and multiplying back can leave a
    // floating-point error.
    expect(state.moderationEvents.map(({ createdAt }) => hoursFromNow(createdAt) * 60)).toEqual(
      [-6, -18, -47, -180, -300, -1560, -5760].map(minutes => expect.closeTo(minutes)),
    )
    expect(state.checkins).toEqual([{ day: '2026-09-14', amountMicrounits: 50_000, streak: 1 }])
  })

  it('has a ledger that adds up to the wallet', () => {
    state.ledger.forEach((entry, index) => {
      // The ledger runs newest first, so the next index holds the entry before this one; the
      // oldest has nothing to be compared with.
      const before = state.ledger[index + 1]
      if (before) {
        expect(before.availableAfterMicrounits + entry.amountMicrounits).toBe(entry.availableAfterMicrounits)
      }
    })
    expect(state.ledger[0]).toMatchObject({
      availableAfterMicrounits: state.wallet.availableMicrounits,
      reservedAfterMicrounits: state.wallet.reservedMicrounits,
    })
  })

  it('names only records that exist', () => {
    const models = state.models.map(({ id }) => id)
    const groups = state.modelGroups.map(({ id }) => id)
    const cards = state.roleplay.cards.map(({ id }) => id)
    const conversations = state.conversations.map(({ id }) => id)
    // Each row holds a label, the ids that are used and the ids that exist. flatMap with ?? []
    // leaves out references that may be null; under a plain map a null stays in and counts as an
    // error.
    const named: [string, (string | null)[], string[]][] = [
      ['models of groups', state.modelGroups.flatMap(({ modelIds }) => modelIds), models],
      ['models of aliases', state.modelAliases.map(({ modelId }) => modelId), models],
      ['models of conversations', state.conversations.map(({ model }) => model), models],
      ['models of works', [...state.gallery, ...state.videos].map(({ modelId }) => modelId), models],
      ['models of cards', state.roleplay.cards.flatMap(({ allowedModels }) => allowedModels ?? []), models],
      ['groups of keys', state.apiKeys.flatMap(({ modelGroupId }) => modelGroupId ?? []), groups],
      [
        'keys of usage',
        state.usage.flatMap(({ apiKeyId }) => apiKeyId ?? []),
        state.apiKeys.map(({ id }) => id),
      ],
      ['conversations of messages', [...state.messages.keys()], conversations],
      ['feedback of replies', [...state.feedbackReplies.keys()], state.feedback.map(({ id }) => id)],
      ['cards of players', [...state.roleplay.players.keys()], cards],
      ['cards of lore', [...state.roleplay.lore.keys()], cards],
      [
        'snapshots of sites',
        state.supplierSites.map(({ activeSnapshotId }) => activeSnapshotId),
        state.supplierSnapshots.map(({ id }) => id),
      ],
      [
        'snapshots of prices',
        state.supplierPrices.map(({ snapshotId }) => snapshotId),
        state.supplierSnapshots.map(({ id }) => id),
      ],
    ]
    for (const [what, ids, known] of named) {
      expect(
        ids.filter(id => id === null || !known.includes(id)),
        what,
      ).toEqual([])
    }
  })

  it('keeps the secret of every developer key but the oldest kind', () => {
    // A secret is the prefix, 24 characters and the suffix. Prefix and suffix go into the pattern
    // unescaped, so they must not contain characters special to regular expressions.
    for (const { id, name, prefix, suffix } of state.apiKeys) {
      const secret = state.keySecrets.get(id)
      if (name === '我的开发机') expect(secret).toBeUndefined()
      else expect(secret).toMatch(new RegExp(`^${prefix}[A-Z2-9]{24}${suffix}$`))
    }
  })

  it('tells the last 24 hours alike by user, by model and by failure', () => {
    const { activeUsers, activeModels, errors } = state.homeFigures
    const figures = ['requests', 'failed', 'spentMicrounits'] as const
    for (const figure of figures) {
      for (const { totals, items } of [activeUsers, activeModels]) {
        expect(sum(items.map(item => item[figure]))).toBe(totals[figure])
      }
    }
    // A user's requests are also spread over the models, and the parts have to add up to the
    // user's own count.
    for (const { userId, requests } of activeUsers.items) {
      const byModel = activeModels.items.flatMap(({ users }) => users).filter(user => user.userId === userId)
      expect(sum(byModel.map(user => user.requests))).toBe(requests)
    }
    for (const { modelId, failed, errorCodes } of errors.items) {
      expect(sum(errorCodes.map(({ count }) => count))).toBe(failed)
      // A failing model that is missing from activeModels gives undefined here, which fails as
      // well.
      expect(activeModels.items.find(model => model.modelId === modelId)?.failed).toBe(failed)
    }
    const times = [
      ...activeUsers.items.map(({ lastActiveAt }) => lastActiveAt),
      ...activeModels.items.map(({ lastUsedAt }) => lastUsedAt),
      ...errors.items.map(({ lastFailedAt }) => lastFailedAt),
    ]
    for (const hours of times.map(hoursFromNow)) {
      expect(hours).toBeGreaterThan(-24)
      expect(hours).toBeLessThan(0)
    }
  })

  it('carries a clip and a tone of the stated form', async () => {
    const [sample] = state.videoSamples
    const clip = await mediaFile(sample?.videoUrl ?? '')
    expect(clip).toMatchObject({ type: sample?.videoMime, size: sample?.videoBytes })
    // An MP4 file names its first box in bytes 4 to 7.
    expect(await clip.slice(4, 8).text()).toBe('ftyp')

    const tone = new DataView(await dataUrlToBlob(DEMO_VOICE_CLIP).arrayBuffer())
    // A WAV header of 44 bytes keeps the little-endian sample rate at offset 24 and the length of
    // the sound data at 40.
    expect([tone.getUint32(24, true), tone.getUint32(40, true)]).toEqual([8_000, 1_600])
    expect(tone.byteLength).toBe(44 + 1_600)
  })
})

it('scales token, image and video prices with the group, and leaves the voice price alone', () => {
  const model = {
    ...(state.models[0] as (typeof state.models)[number]),
    inputPricePerMillionMicrounits: 1_234_567,
    videoPricePerSecondMicrounits: 900_000,
    ttsPricePerKcharMicrounits: 3_000_000,
  }
  // 1,234,567 × 0.8 is 987,653.6, rounded to 987,654. The spread expects the remaining fields
  // unchanged, so the first seeded model must have no cached-input or image price that scaling
  // would alter.
  expect(priceForGroup(model, 800_000)).toEqual({
    ...model,
    inputPricePerMillionMicrounits: 987_654,
    outputPricePerMillionMicrounits: 34_560_000,
    videoPricePerSecondMicrounits: 720_000,
  })
})
