import type { ReactNode } from 'react'

const INK = '#28304a'
const GOLD = '#c9a35a'
const BRASS = '#d9b56c'
const PALE_GOLD = '#efd59b'
const GREEN = '#8aa06a'
const WATER = '#7da0b4'

const STAR = 'M0-10C1-3 3-1 10 0 3 1 1 3 0 10-1 3-3 1-10 0-3-1-1-3 0-10z'
const LEAF = 'M0 0C5-7 14-8 20 0 14 8 5 7 0 0z'

/** x, y, size */
type StarPlace = readonly [number, number, number]
/** x, y, angle, size */
type LeafPlace = readonly [number, number, number, number]

function Stars({ places, fill }: { readonly places: readonly StarPlace[]; readonly fill: string }) {
  return places.map(([x, y, size]) => (
    <path key={`${x} ${y}`} transform={`translate(${x} ${y}) scale(${size})`} d={STAR} fill={fill} />
  ))
}

function Leaves({ places, fill = GREEN }: { readonly places: readonly LeafPlace[]; readonly fill?: string }) {
  return places.map(([x, y, angle, size]) => (
    <path
      key={`${x} ${y} ${angle}`}
      transform={`translate(${x} ${y}) rotate(${angle}) scale(${size})`}
      d={LEAF}
      fill={fill}
      stroke={INK}
      strokeWidth="1.3"
    />
  ))
}

interface RaysProps {
  readonly count: number
  readonly center: readonly [number, number]
  /** Long and short rays take turns. */
  readonly long: string
  readonly short: string
  readonly stroke?: string
  readonly strokeWidth: number
}

function Rays({ count, center, long, short, ...line }: RaysProps) {
  return Array.from({ length: count }, (_, index) => (index * 360) / count).map((angle, index) => (
    <path
      key={angle}
      transform={`rotate(${angle} ${center.join(' ')})`}
      d={index % 2 ? short : long}
      {...line}
    />
  ))
}

const Sun = () => (
  <>
    <Rays
      count={24}
      center={[60, 65]}
      long="M60 32V19"
      short="M60 32V26"
      stroke="#b08f4e"
      strokeWidth={1.5}
    />
    <circle cx="60" cy="65" r="28" fill={PALE_GOLD} stroke={INK} strokeWidth="1.8" />
    <circle cx="60" cy="65" r="23.5" fill="none" stroke="#b08f4e" />
    <path
      d="M46 60q5-5 10 0M64 60q5-5 10 0M60 61l-3 10h5M51 77q9 7 18 0"
      fill="none"
      stroke={INK}
      strokeWidth="1.8"
      strokeLinecap="round"
      strokeLinejoin="round"
    />
    <g fill="#c4674a" opacity=".6">
      <circle cx="46" cy="70" r="2.6" />
      <circle cx="74" cy="70" r="2.6" />
    </g>
    <Stars
      fill={GOLD}
      places={[
        [18, 24, 0.6],
        [102, 106, 0.6],
      ]}
    />
    <Stars
      fill={INK}
      places={[
        [100, 22, 0.4],
        [20, 104, 0.4],
      ]}
    />
  </>
)

const Wand = () => (
  <>
    <Rays
      count={16}
      center={[60, 65]}
      long="M60 25V15"
      short="M60 25V22"
      stroke="#c9b078"
      strokeWidth={1.2}
    />
    <path
      d="M56 122L58 16q2-8 4 0l2 106z"
      fill="#a9683c"
      stroke={INK}
      strokeWidth="1.8"
      strokeLinejoin="round"
    />
    <path d="M60 30v80M58 50l4 5M58 82l4 5" stroke={INK} opacity=".6" />
    <Leaves
      places={[
        [62, 42, -32, 1.15],
        [58, 56, 212, 1.15],
        [62, 74, -28, 0.95],
        [58, 90, 208, 0.85],
      ]}
    />
    <Leaves
      fill={GOLD}
      places={[
        [60, 20, -58, 0.9],
        [60, 20, 238, 0.9],
      ]}
    />
  </>
)

const Cup = () => (
  <>
    <g fill={BRASS} stroke={INK} strokeWidth="1.8" strokeLinejoin="round">
      <path d="M30 38h60c0 28-12 42-30 42S30 66 30 38z" />
      <path d="M34 46h52" strokeWidth="1" />
      <path d="M56 80h8v18h-8z" fill={GOLD} />
      <path d="M40 110q6-12 20-12t20 12z" />
      <path d="M30 38c6-9 14-2 20-7s14 4 20-1 14 2 20 8z" fill={WATER} />
    </g>
    <path
      d="M24 48c-4 8-4 14 0 20M96 48c4 8 4 14 0 20M18 60c-3 7-2 12 0 16M102 60c3 7 2 12 0 16"
      fill="none"
      stroke={WATER}
      strokeWidth="2.2"
      strokeLinecap="round"
    />
    <path d="M60 52c2 7 4 9 10 10-6 1-8 3-10 10-2-7-4-9-10-10 6-1 8-3 10-10z" fill="#f7ecd0" stroke={INK} />
    <Stars fill={GOLD} places={[[60, 14, 0.8]]} />
  </>
)

const Sword = () => (
  <>
    <path d="M60 6l6 12v68H54V18z" fill="#dfe3e6" stroke={INK} strokeWidth="1.8" strokeLinejoin="round" />
    <path d="M60 8v78" stroke={INK} />
    <path d="M60 8l6 10v68h-6z" fill="#9aa7b2" />
    <g fill={BRASS} stroke={INK} strokeWidth="1.6">
      <path d="M38 86q22-7 44 0v6q-22 6-44 0z" />
      <path d="M56 93h8v18h-8z" fill="#8a3f34" />
      <circle cx="60" cy="116" r="6" />
    </g>
    <Leaves
      places={[
        [25.4, 61.5, 210, 0.72],
        [94.6, 61.5, -30, 0.72],
        [37.6, 70.4, 240, 0.72],
        [82.4, 70.4, -60, 0.72],
        [54.4, 74.7, 270, 0.72],
        [65.6, 74.7, -90, 0.72],
        [72.4, 73.7, 300, 0.72],
        [47.6, 73.7, -120, 0.72],
        [87.8, 67.4, 330, 0.72],
        [32.2, 67.4, -150, 0.72],
      ]}
    />
  </>
)

const Coin = () => (
  <>
    <circle cx="60" cy="62" r="38" fill={BRASS} stroke={INK} strokeWidth="1.8" />
    <circle cx="60" cy="62" r="32" fill={PALE_GOLD} stroke={INK} />
    <path
      d="M60 34l8.2 16.8 18.5 2.6-13.4 13 3.2 18.4L60 76l-16.5 8.8 3.2-18.4-13.4-13 18.5-2.6z"
      fill={GOLD}
      stroke={INK}
      strokeWidth="1.6"
      strokeLinejoin="round"
    />
    <circle cx="60" cy="63" r="6" fill="#f7ecd0" stroke={INK} strokeWidth="1.2" />
    <path d="M14 120q46-26 92 0" fill="none" stroke="#6f8a56" strokeWidth="2" />
    <Leaves
      places={[
        [30, 112, -70, 0.8],
        [46, 107, -95, 0.7],
        [90, 112, -110, 0.8],
        [74, 107, -85, 0.7],
      ]}
    />
  </>
)

/** Readings name the suits in either language; the trumps have none. */
const EMBLEMS: readonly (readonly [RegExp, ReactNode])[] = [
  [/权杖|wand/i, <Wand key="wand" />],
  [/圣杯|cup/i, <Cup key="cup" />],
  [/宝剑|sword/i, <Sword key="sword" />],
  [/星币|钱币|金币|coin|pentacle/i, <Coin key="coin" />],
]

export function TarotEmblem({ suit }: { readonly suit: string }) {
  const [, emblem] = EMBLEMS.find(([pattern]) => pattern.test(suit)) ?? []
  return (
    <svg className="tarot-emblem" viewBox="0 0 120 130" aria-hidden="true">
      {emblem ?? <Sun />}
    </svg>
  )
}

export function TarotBack() {
  return (
    <svg viewBox="0 0 140 240" preserveAspectRatio="none" aria-hidden="true">
      <g fill="none" stroke="currentColor">
        <rect x="7" y="7" width="126" height="226" rx="7" strokeWidth="1.1" />
        <rect x="11" y="11" width="118" height="218" rx="5" strokeWidth=".6" opacity=".7" />
        <g opacity=".5" strokeWidth=".7">
          {[20, 30, 40, 50].map(radius => (
            <circle key={radius} cx="70" cy="120" r={radius} />
          ))}
          <ellipse cx="70" cy="120" rx="50" ry="94" />
          <ellipse cx="70" cy="120" rx="34" ry="94" />
        </g>
        <g opacity=".85">
          <Rays count={16} center={[70, 120]} long="M70 96V72" short="M70 96V80" strokeWidth={0.8} />
        </g>
      </g>
      <g fill="currentColor">
        <path d="M70 98c2 15 6 20 20 22-14 2-18 7-20 22-2-15-6-20-20-22 14-2 18-7 20-22z" />
        <path d="M58 48a14 14 0 1 0 24 0 11 11 0 1 1-24 0zM58 192a14 14 0 1 1 24 0 11 11 0 1 0-24 0z" />
        <Stars
          fill="currentColor"
          places={[
            [70, 30, 0.7],
            [70, 210, 0.7],
            [24, 30, 0.45],
            [116, 30, 0.45],
            [24, 210, 0.45],
            [116, 210, 0.45],
          ]}
        />
      </g>
    </svg>
  )
}
