import { ChevronUp, ScrollText } from 'lucide-react'
import { useEffect, useId, useMemo } from 'react'
import type { Stateboard } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import {
  diffStateBoard,
  firstStateBoardMeters,
  type ParsedStateBoard,
  parseStateBoard,
} from '../../../roleplay/stateBoard'
import { useBriefly } from '../../../shell/kit/data/useBriefly'
import { classes } from '../../../shell/kit/ui'
import { useChatPage, useChatPageState } from '../../state/chatPage'
import { useChat } from '../../state/chatState'
import { MeterBar } from './MeterBar'
import './stateBoard.css'
import { StateLedger } from './StateLedger'
import { latestBoards } from './story'

const PULSE_MS = 2400
const PEEK_METERS = 3

/** The story's figures, above the composer. */
export function StateBoard() {
  const current = useChat(({ items }) => latestBoards(items)[0])
  const previous = useChat(({ items }) => latestBoards(items)[1])
  return current && <Board current={current} previous={previous} />
}

interface BoardProps {
  readonly current: Stateboard
  readonly previous: Stateboard | null
}

function Board({ current, previous }: BoardProps) {
  const { t } = useI18n()
  const id = useId()
  const page = useChatPage()
  const isOpen = useChatPageState(state => state.isBoardOpen)
  const board = useMemo(() => parseStateBoard(current), [current])
  const diff = useMemo(() => diffStateBoard(previous, current), [previous, current])
  return (
    <section className="tav-board">
      <button
        type="button"
        aria-expanded={isOpen}
        aria-controls={isOpen ? id : undefined}
        onClick={() => page.set({ isBoardOpen: !isOpen })}
      >
        <ScrollText size={17} className="qc-icon" />
        <b>{t('状态板')}</b>
        {!isOpen && <Peek board={board} size={Object.keys(current).length} />}
        {diff.changed > 0 && <ChangePulse changed={diff.changed} />}
        <ChevronUp size={16} className="qc-icon qc-turn" />
      </button>
      {isOpen && <StateLedger id={id} board={board} changes={diff.byKey} />}
    </section>
  )
}

function Peek({ board, size }: { readonly board: ParsedStateBoard; readonly size: number }) {
  const { t } = useI18n()
  return (
    <>
      <span>{board.scene ?? t('{n} 项', { n: size })}</span>
      <span className="tav-peek">
        {firstStateBoardMeters(board, PEEK_METERS).map(({ key, meter }) => (
          <span key={key} title={`${key} ${meter.label}`}>
            <MeterBar meter={meter} />
            {[...key].slice(0, 2).join('')}
          </span>
        ))}
      </span>
    </>
  )
}

/** Lively for a moment after each change of the messages. */
function ChangePulse({ changed }: { readonly changed: number }) {
  const { t } = useI18n()
  const items = useChat(state => state.items)
  const [isLive, enliven] = useBriefly(PULSE_MS)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the pulse begins anew with the messages alone
  useEffect(enliven, [items])
  return (
    <span className={classes('tav-pulse', isLive && 'is-live')} title={t('本轮 {n} 处变化', { n: changed })}>
      {changed}
    </span>
  )
}
