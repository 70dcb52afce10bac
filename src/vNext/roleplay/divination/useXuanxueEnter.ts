import { useRef } from 'react'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { Conversation } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { waitFrames, waitMs } from '../../shell/kit/device/timing'
import { navigateTo } from '../../shell/kit/routing/route'
import { prefersReducedMotion } from '../../shell/kit/ui'
import { type RoleStart, useRoleStart } from '../hall/useRoleStart'
import { setWorldTheme } from '../worldTheme'
import { expandHallGate, type HallGateExpansion } from './hallGate'
import { type Hall, hasUserMessage } from './halls'

const HALL_EXPAND_MS = 580
const HALL_EMBLEM_PAUSE_MS = 600
const HALL_FADE_MS = 340
const EXPAND_CURVE = 'cubic-bezier(.77,0,.175,1)'

/** The way into a hall: its gate opens while the conversation is found or made. */
export function useXuanxueEnter() {
  const api = useApi()
  const { t } = useI18n()
  const { start, startingId } = useRoleStart()
  const gateRef = useRef<HTMLDivElement>(null)

  const enter = ({ meta, card }: Hall, hallButton: HTMLElement, latest: Promise<Conversation | null>) =>
    void start(
      card.id,
      async run => {
        const isStill = prefersReducedMotion()
        const gate = gateRef.current && expandHallGate(gateRef.current, hallButton, meta, t(meta.title))
        try {
          const [conversation] = await Promise.all([
            findConversation(api, run, latest),
            gate && openGate(gate, isStill),
          ])
          assertCurrent(run)
          return {
            conversation,
            enter: () => {
              setWorldTheme(meta.world)
              if (gate && !isStill) fadeOut(gate.el)
              navigateTo('/chat')
            },
          }
        } catch (error) {
          gate?.el.remove()
          throw error
        }
      },
      '进不去这个馆，请重试',
    )
  /** `enteringId`: the card whose hall is being entered. */
  return { enter, enteringId: startingId, gateRef }
}

function assertCurrent({ isCurrent }: RoleStart): void {
  if (!isCurrent()) throw new Error('Role start cancelled')
}

/** The latest conversation of the card as long as nothing was asked in it, else a new one. */
async function findConversation(
  api: QichuanApi,
  run: RoleStart,
  latestReading: Promise<Conversation | null>,
): Promise<Conversation> {
  const latest = await latestReading
  if (latest) {
    // Where they cannot be read, a new conversation does as well.
    const messages = await api.conversations.messages(latest.id, { limit: 50 }).catch(() => null)
    if (messages && !hasUserMessage(messages.items)) return latest
  }
  assertCurrent(run)
  return (await api.roleplay.startConversation(run.cardId, undefined, run.key)).conversation
}

async function openGate({ el, emblem, expand }: HallGateExpansion, isStill: boolean): Promise<void> {
  if (!isStill) {
    await waitFrames(2)
    const sides = ['top', 'left', 'width', 'height', 'border-radius']
    el.style.transition = sides.map(side => `${side} ${HALL_EXPAND_MS}ms ${EXPAND_CURVE}`).join()
  }
  expand()
  if (!isStill) await waitMs(HALL_EXPAND_MS)
  emblem.classList.add('is-on')
  if (!isStill) await waitMs(HALL_EMBLEM_PAUSE_MS)
}

/** The hall's page goes at once; its gate stays over the chat until that can be seen. */
function fadeOut(gate: HTMLElement): void {
  gate.closest('.vnext')?.append(gate)
  gate.animate({ opacity: [1, 0] }, { duration: HALL_FADE_MS, easing: 'ease', fill: 'forwards' })
  setTimeout(() => gate.remove(), HALL_FADE_MS)
}
