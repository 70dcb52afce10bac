import { ChevronRight, Info } from 'lucide-react'
import type { Conversation } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../shell/kit/format'
import { navigateTo } from '../../shell/kit/routing/route'
import { ErrorState, Spinner, StateBlock } from '../../shell/kit/ui'
import { BackToChat } from '../hall/BackToChat'
import { type Guard, useGuardedAction } from '../hall/useGuardedAction'
import { handOverStory } from '../hall/useRoleStart'
import { setWorldTheme } from '../worldTheme'
import type { Hall, Ticket } from './halls'
import { useXuanxueEnter } from './useXuanxueEnter'

const TRUST_NOTES = [
  ['确定性排盘', '历法引擎计算'],
  ['密码学随机', '抽牌带指纹'],
  ['解读克制', '禁恐吓话术'],
] as const

interface XuanxueHallsProps {
  readonly halls: readonly Hall[]
  readonly loading: boolean
  /** Why there are no halls, if something went wrong. */
  readonly error: unknown
  readonly onRetry: () => void
  readonly tickets: readonly Ticket[]
  /** The latest conversation with a card. */
  readonly latestOf: (cardId: string) => Promise<Conversation | null>
  readonly attested: boolean
  readonly onNeedAttest: Guard
}

export function XuanxueHalls({
  halls,
  loading,
  error,
  onRetry,
  tickets,
  latestOf,
  attested,
  onNeedAttest,
}: XuanxueHallsProps) {
  const { t } = useI18n()
  const userId = useSession().user?.id
  const guard = useGuardedAction(attested, onNeedAttest)
  const { enter, enteringId, gateRef } = useXuanxueEnter()

  const openTicket = ({ conversation, hall }: Ticket) => {
    setWorldTheme(hall.meta.world)
    if (userId !== undefined) handOverStory(userId, conversation)
    navigateTo('/chat')
  }

  return (
    <>
      <header className="xx-head">
        <BackToChat />
        <small>{t('一馆一世界')}</small>
        <h1>{t('玄学馆')}</h1>
        <p>
          <b>{t('程序起盘')}</b>
          <i />
          <b>{t('AI 解读')}</b>
          <i />
          {t('娱乐参考')}
        </p>
      </header>

      {loading && (
        <div className="xx-wait">
          <Spinner size={20} />
        </div>
      )}
      {!loading && error !== undefined && <ErrorState error={error} onRetry={onRetry} />}
      {!loading && error === undefined && halls.length === 0 && (
        <StateBlock title={t('三个馆都还没上架')} hint={t('官方玩法上架后会出现在这里')} />
      )}
      {halls.length > 0 && (
        <>
          <div className="xx-halls">
            {halls.map(hall => (
              <HallDoor
                key={hall.meta.kind}
                hall={hall}
                isEntering={enteringId === hall.card.id}
                disabled={enteringId !== null}
                onEnter={button => guard(() => enter(hall, button, latestOf(hall.card.id)))}
              />
            ))}
          </div>
          <div className="xx-trust">
            {TRUST_NOTES.map(([what, how]) => (
              <span key={what}>
                <b>{t(what)}</b>
                {t(how)}
              </span>
            ))}
          </div>
        </>
      )}
      {tickets.length > 0 && (
        <section className="xx-tickets">
          <h2 className="qc-section-title">{t('我的卦签')}</h2>
          <div className="xx-slips">
            {tickets.map(ticket => (
              <TicketSlip
                key={ticket.conversation.id}
                ticket={ticket}
                onOpen={() => guard(() => openTicket(ticket))}
              />
            ))}
          </div>
        </section>
      )}
      <p className="xx-legal">
        <Info size={13} className="qc-icon" />
        {t('内容由 AI 生成 · 仅供娱乐参考，不构成任何现实决策建议')}
      </p>
      <div ref={gateRef} className="qc-xx-gate" aria-hidden="true" />
    </>
  )
}

interface HallDoorProps {
  readonly hall: Hall
  readonly isEntering: boolean
  readonly disabled: boolean
  readonly onEnter: (button: HTMLElement) => void
}

function HallDoor({ hall: { meta, card }, isEntering, disabled, onEnter }: HallDoorProps) {
  const { t } = useI18n()
  return (
    <button
      type="button"
      className="qc-xx-hall"
      data-world={meta.world}
      disabled={disabled}
      onClick={event => onEnter(event.currentTarget)}
    >
      <span className="xx-window" />
      <span>
        <b>{t(meta.title)}</b>
        <small>{t(meta.worldName)}</small>
        <span>{t(card.intro || meta.brief)}</span>
      </span>
      {isEntering ? <Spinner size={15} /> : <ChevronRight size={18} className="qc-icon" />}
    </button>
  )
}

function TicketSlip({ ticket, onOpen }: { readonly ticket: Ticket; readonly onOpen: () => void }) {
  const { conversation, hall } = ticket
  const { title, updatedAt } = conversation
  return (
    <button type="button" className="qc-xx-ticket" data-world={hall.meta.world} onClick={onOpen}>
      <i>{hall.meta.emblem}</i>
      <span>
        <b className="qc-ellipsis">{title}</b>
        {/* Readings named after their hall are told apart by their time. */}
        <small>{title === hall.card.name ? formatDateTime(updatedAt) : hall.card.name}</small>
      </span>
      <ChevronRight size={16} className="qc-icon" />
    </button>
  )
}
