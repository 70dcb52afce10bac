import { type CSSProperties, useEffect, useState } from 'react'
import type { HehunMatch, HehunPerson } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'
import './marriageMatch.css'
import './panel.css'

const BARS_GROW_AFTER_MS = 60

export function MarriageMatchPanel({ payload }: { readonly payload: Partial<HehunMatch> }) {
  const { t } = useI18n()
  const { a, b, dimensions, total, grade, relations } = payload
  const isGrown = useLater(BARS_GROW_AFTER_MS)
  return (
    <section className="qc-xx-pan qc-xx-hehun" data-world="hun" aria-label={t('合婚盘')}>
      <div className="hehun-pair">
        <Person person={a} />
        <Rings />
        <Person person={b} />
      </div>
      <ul className={classes('hehun-scores', isGrown && 'is-grown')}>
        {dimensions?.map(({ name, score, note }) => (
          <li key={name}>
            <span>{name}</span>
            <b>{score}</b>
            <i style={{ '--p': `${score}%` } as CSSProperties} />
            <small>{note}</small>
          </li>
        ))}
      </ul>
      <div className="hehun-total">
        <b>{total}</b>
        <p>{[grade, ...(relations ?? [])].filter(Boolean).join(' · ')}</p>
      </div>
      <footer>{t('分数是娱乐向的合参展示，不是吉凶断言。')}</footer>
    </section>
  )
}

function Person({ person }: { readonly person: HehunPerson | undefined }) {
  return (
    <div>
      <b>{person?.zodiac}</b>
      <span>{person?.dayGanZhi}</span>
      <small>{[person?.gender, person?.dayMaster].filter(Boolean).join(' · ')}</small>
    </div>
  )
}

/** Two rings, one through the other. */
const Rings = () => (
  <svg width="84" height="56" viewBox="0 0 84 56" fill="none" strokeWidth="4" aria-hidden="true">
    <circle cx="31" cy="28" r="20" stroke="var(--world-accent)" />
    <circle cx="53" cy="28" r="20" stroke="#c39a4c" />
    <path d="M46.7 15.6A20 20 0 0 1 51 28" stroke="var(--world-accent)" />
  </svg>
)

/** False when first shown, true a moment later: what the styles move has a place to start from. */
function useLater(delayMs: number): boolean {
  const [isLater, setIsLater] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsLater(true), delayMs)
    return () => clearTimeout(timer)
  }, [delayMs])
  return isLater
}
