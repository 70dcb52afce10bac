import { copyRecords } from '../engine/copies'
import { catalogueSeeds } from './seeds/catalogue'
import { contentSeeds } from './seeds/content'
import { deskSeeds } from './seeds/desk'
import { inboxSeeds } from './seeds/inbox'
import { keySeeds } from './seeds/keys'
import { memorySeeds } from './seeds/memory'
import { moderationSeeds } from './seeds/moderation'
import { moneySeeds } from './seeds/money'
import { peopleSeeds } from './seeds/people'
import { policySeeds } from './seeds/policies'
import { roleplaySeeds } from './seeds/roleplay'
import { supplierSeeds } from './seeds/suppliers'
import { supplySeeds } from './seeds/supply'
import { talkSeeds } from './seeds/talks'
import { workSeeds } from './seeds/works'
import type { DemoState } from './types'

/**
 * The world as a page finds it at the moment of loading, from which the young records count their age.
 * Nothing in it is shared: with the seeds, with another state or between two of its records.
 */
export function createDemoState(now: number): DemoState {
  return copyRecords({
    ...moneySeeds(now),
    ...catalogueSeeds(),
    ...keySeeds(),
    ...talkSeeds(),
    ...workSeeds(now),
    ...peopleSeeds(),
    ...policySeeds(),
    ...deskSeeds(now),
    ...moderationSeeds(now),
    ...inboxSeeds(),
    ...contentSeeds(),
    ...memorySeeds(),
    ...supplySeeds(),
    ...supplierSeeds(),
    ...roleplaySeeds(),
  })
}
