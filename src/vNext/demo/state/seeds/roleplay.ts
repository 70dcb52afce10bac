/*
 * Assembles the starting role-play state from the official cards and their world book, plus
 * settings, counters and empty collections.
 */
import type { RoleplaySlice } from '../types'
import { officialCards, officialLore } from './roleCards'

/**
 * Maps, sets and the copied arrays are new on each call, so one state's changes to them do not
 * reach another. The keys of players, favoriteSeeds and lore, and the favorites entry, must be ids
 * from officialCards.
 */
export const roleplaySeeds = (): RoleplaySlice => ({
  roleplay: {
    settings: {
      enabled: true,
      scriptsEnabled: true,
      ugcUploadEnabled: true,
      ugcPublishEnabled: true,
      ttsPricePerKcharMicrounits: 300_000,
      ttsModel: 'demo-tts-standard',
      allowedModels: [],
      defaultModel: null,
      modelBlurbs: {},
      fuseEnabled: true,
      fuseStrikeThreshold: 3,
      fuseCardThreshold: 3,
    },
    attestedAt: null,
    modelPreference: null,
    cards: [...officialCards],
    publishRequests: [],
    ttsByMessage: new Map(),
    favorites: new Set(['rp-demo-12']),
    players: new Map([
      ['rp-demo-01', 26],
      ['rp-demo-02', 9],
      ['rp-demo-03', 14],
      ['rp-demo-11', 37],
      ['rp-demo-12', 12],
    ]),
    favoriteSeeds: new Map([
      ['rp-demo-01', 5],
      ['rp-demo-11', 8],
      ['rp-demo-12', 3],
    ]),
    playedByMe: new Set(),
    lore: new Map([['rp-demo-11', [...officialLore]]]),
    timeline: new Map(),
    frozen: [],
  },
  roleplayMedia: new Map(),
})
