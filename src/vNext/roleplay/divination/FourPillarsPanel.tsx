import type { CSSProperties, ReactNode } from 'react'
import type { BaziChart } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'
import './fourPillars.css'
import { currentLuckCycle, elementShares } from './fourPillars'
import './panel.css'

const DAY_PILLAR = '日柱'

export function FourPillarsPanel({ payload }: { readonly payload: Partial<BaziChart> }) {
  const { t } = useI18n()
  const { gender, solarText, lunarText, dayMaster, dayNayin, timeUnknown, luckStart } = payload
  return (
    <section className="qc-xx-pan qc-xx-bazi" data-world="zhu" aria-label={t('四柱盘')}>
      <header>
        <i className="bazi-seal" aria-hidden="true">
          命
        </i>
        <h3>
          {t(gender === 'female' ? '坤造' : '乾造')} · {t('四柱')}
        </h3>
        <p>{solarText}</p>
        {lunarText && <p>{lunarText}</p>}
        <small>
          {t('日主')} {[dayMaster, dayNayin].filter(Boolean).join(' · ')}
        </small>
      </header>
      {timeUnknown && (
        <p className="bazi-note">{t('时辰未知，按六字盘排——时柱空缺不是漏了，是没有依据不编。')}</p>
      )}
      <Pillars pillars={payload.pillars ?? []} />
      <Elements counts={payload.wuxingCount} />
      <LuckCycles chart={payload} />
      <Facts chart={payload} />
      {luckStart && <footer>{luckStart}</footer>}
    </section>
  )
}

function Pillars({ pillars }: Pick<BaziChart, 'pillars'>) {
  const { t } = useI18n()
  return (
    <ol className="bazi-pillars">
      {pillars.map(({ role, ganZhi, tenGod, hidden }) => (
        <li key={role} className={classes(role === DAY_PILLAR && 'is-day')}>
          <small>{role}</small>
          <b>{ganZhi}</b>
          {tenGod && <span>{tenGod}</span>}
          {hidden?.length > 0 && <small>{t('藏') + hidden.join('')}</small>}
        </li>
      ))}
    </ol>
  )
}

function Elements({ counts }: { readonly counts: BaziChart['wuxingCount'] | undefined }) {
  const shares = elementShares(counts)
  return (
    <div
      className="bazi-elements"
      role="img"
      aria-label={shares.map(({ element, count }) => `${element}${count}`).join('，')}
    >
      {shares.map(({ element, styleKey, count, percent }) => (
        <span key={element}>
          <i
            className={classes(`is-${styleKey}`, count === 0 && 'is-zero')}
            style={{ '--p': `${percent}%` } as CSSProperties}
          />
          <b>{element}</b>
          {count}
        </span>
      ))}
    </div>
  )
}

function LuckCycles({ chart }: { readonly chart: Partial<BaziChart> }) {
  const { t } = useI18n()
  const { luckCycles } = chart
  const current = currentLuckCycle(chart)
  if (!luckCycles?.length) return null
  return (
    <ol className="bazi-luck" aria-label={t('大运')}>
      {luckCycles.map(({ ganZhi, startAge }, index) => (
        <li
          key={startAge}
          ref={index === current ? showInMiddle : undefined}
          className={classes(index === current && 'is-now')}
        >
          <b>{ganZhi}</b>
          <small>{t('{n}岁', { n: startAge })}</small>
        </li>
      ))}
    </ol>
  )
}

/** On a phone the list is longer than its line, and the present of an older person lies at its end. */
function showInMiddle(item: HTMLElement | null): void {
  const list = item?.parentElement
  if (list) list.scrollLeft = item.offsetLeft - list.offsetLeft - (list.clientWidth - item.clientWidth) / 2
}

function Facts({ chart }: { readonly chart: Partial<BaziChart> }) {
  const { dominant, lacking, kongWang, shensha, currentYear } = chart
  return (
    <dl className="bazi-facts">
      <Fact name="偏旺">{dominant}</Fact>
      <Fact name="缺">{lacking?.join('、')}</Fact>
      <Fact name="空亡">{kongWang}</Fact>
      <Fact name="神煞">{shensha?.join('、')}</Fact>
      <Fact name="流年">{currentYear && `${currentYear.year} ${currentYear.ganZhi}`}</Fact>
    </dl>
  )
}

function Fact({ name, children }: { readonly name: string; readonly children: ReactNode }) {
  const { t } = useI18n()
  if (!children) return null
  return (
    <div>
      <dt>{t(name)}</dt>
      <dd>{children}</dd>
    </div>
  )
}
