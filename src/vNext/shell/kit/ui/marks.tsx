import { useId } from 'react'
import { MARK_STROKES, SMALL_MARK_STROKES } from './markStrokes'
import './marks.css'

export { SplashScreen } from './SplashScreen'

/** Joins two facts of a line: a blank with a dot on it, which like every blank vanishes where the line ends. */
export const JoinDot = () => <i className="qc-join-dot"> </i>

const BRAND_COLORS = {
  paper: '#F4F0E6',
  paperDeep: '#E9E3D3',
  slate: '#5F6D7A',
  gold: '#BC9A5C',
  goldLight: '#D0B276',
} as const

const SMALL_LOGO_MAX_PX = 32

export function AppLogo({ size = 32 }: { size?: number }) {
  const isSmall = size <= SMALL_LOGO_MAX_PX
  return (
    <svg className="qc-logo" width={size} height={size} viewBox="0 0 1024 1024" aria-hidden="true">
      {isSmall ? <SmallLogo /> : <FullLogo />}
    </svg>
  )
}

function SmallLogo() {
  return (
    <>
      <rect width="1024" height="1024" fill={BRAND_COLORS.paper} />
      <g fill="none" stroke={BRAND_COLORS.slate} strokeWidth="88" strokeLinecap="round">
        {SMALL_MARK_STROKES.map(stroke => (
          <path key={stroke} d={stroke} />
        ))}
      </g>
      <circle cx="506" cy="720" r="58" fill={BRAND_COLORS.gold} />
    </>
  )
}

function FullLogo() {
  const id = useId()
  return (
    <>
      <defs>
        <linearGradient id={`${id}paper`} x2="0" y2="1">
          <stop stopColor={BRAND_COLORS.paper} />
          <stop offset="1" stopColor={BRAND_COLORS.paperDeep} />
        </linearGradient>
        <linearGradient id={`${id}gold`} x2="0" y2="1">
          <stop stopColor={BRAND_COLORS.goldLight} />
          <stop offset="1" stopColor={BRAND_COLORS.gold} />
        </linearGradient>
      </defs>
      <rect width="1024" height="1024" fill={`url(#${id}paper)`} />
      <g fill="none" stroke={BRAND_COLORS.slate} strokeWidth="58" strokeLinecap="round">
        {MARK_STROKES.map(stroke => (
          <path key={stroke} d={stroke} />
        ))}
      </g>
      <circle cx="506" cy="712" r="40" fill={`url(#${id}gold)`} />
    </>
  )
}

interface AppGlyphProps {
  readonly size?: number
  readonly dot?: 'current' | 'gold'
}

/** The mark as a line drawing in the colour of the text around it. */
export function AppGlyph({ size = 24, dot = 'current' }: AppGlyphProps) {
  return (
    <svg className="qc-glyph" width={size} height={size} viewBox="240 180 560 720" aria-hidden="true">
      {MARK_STROKES.map(stroke => (
        <path key={stroke} d={stroke} />
      ))}
      {/* Drawn small, the dot would vanish between the strokes. */}
      <circle
        cx="506"
        cy="712"
        r={size > SMALL_LOGO_MAX_PX ? 46 : 62}
        className={dot === 'gold' ? 'qc-gd' : 'qc-glyph-dot'}
      />
    </svg>
  )
}
