import { type CSSProperties, useState } from 'react'
import type { TarotCard, TarotReading } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'
import './panel.css'
import './tarot.css'
import { TarotBack, TarotEmblem } from './tarotArt'

interface TarotSpreadPanelProps {
  readonly payload: Partial<TarotReading>
  readonly drawCount: number
  /** How many draws the conversation allows; null where nothing can be drawn again. */
  readonly drawLimit: number | null
}

export function TarotSpreadPanel({ payload, drawCount, drawLimit }: TarotSpreadPanelProps) {
  const { t } = useI18n()
  const { spread, question, seed, cards } = payload
  return (
    <section className="qc-xx-pan qc-xx-tarot" data-world="xing" aria-label={t('牌阵')}>
      <header>
        <h3>{spread}</h3>
        <p>{question || t('（未记录问题）')}</p>
        <small>
          {t('随机指纹')} <code>{seed}</code>
        </small>
      </header>
      {/* A new draw lies face down. */}
      <Spread key={seed} cards={cards ?? []} />
      <footer>
        {t('本会话牌面已锁定，追问不会换牌。')}
        {drawLimit !== null && t(redrawText(drawLimit - drawCount), { n: drawLimit - drawCount })}
      </footer>
    </section>
  )
}

const redrawText = (left: number) => (left > 0 ? '还可重抽 {n} 次。' : '重抽次数已用完。')

function Spread({ cards }: { readonly cards: readonly TarotCard[] }) {
  const { t } = useI18n()
  const [turned, setTurned] = useState<ReadonlySet<number>>(new Set())
  const isOpen = turned.size === cards.length
  return (
    <>
      <ol className={classes('tarot-spread', cards.length > 3 && 'is-large')}>
        {cards.map((card, index) => (
          <li key={card.position}>
            <Card
              card={card}
              index={index}
              isOpen={turned.has(index)}
              onTurn={() => setTurned(before => new Set(before).add(index))}
            />
            {card.position}
          </li>
        ))}
      </ol>
      {isOpen ? (
        <ul className="tarot-meanings">
          {cards.map(({ position, name, reversed, meaning }) => (
            <li key={position} className={classes(reversed && 'is-rev')}>
              <b>
                {position} · {name}
                <i>{t(reversed ? '逆' : '正')}</i>
              </b>
              {meaning}
            </li>
          ))}
        </ul>
      ) : (
        <p className="tarot-hint">
          {t('牌已落定 —— 依次点开（{n}/{all}）', { n: turned.size, all: cards.length })}
        </p>
      )}
    </>
  )
}

interface CardProps {
  readonly card: TarotCard
  readonly index: number
  readonly isOpen: boolean
  readonly onTurn: () => void
}

function Card({ card: { position, name, suit, reversed }, index, isOpen, onTurn }: CardProps) {
  const { t } = useI18n()
  const label = isOpen
    ? t('{pos}：{name}{dir}', { pos: position, name, dir: t(reversed ? '（逆位）' : '（正位）') })
    : t('翻开{pos}的牌', { pos: position })
  return (
    <button
      type="button"
      className={classes('qc-xx-card', isOpen && 'is-open', reversed && 'is-rev')}
      style={{ '--i': index } as CSSProperties}
      aria-pressed={isOpen}
      aria-label={label}
      onClick={onTurn}
    >
      <span className="tarot-face is-back">
        <TarotBack />
      </span>
      <span className="tarot-face is-front">
        <small>{t(reversed ? '逆位' : '正位')}</small>
        <TarotEmblem suit={suit} />
        <span>
          <b>{name}</b>
          <small>{suit}</small>
        </span>
      </span>
    </button>
  )
}
