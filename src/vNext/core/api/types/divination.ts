export type DivinationKind = 'tarot' | 'bazi' | 'hehun'

export interface TarotCard {
  position: string
  name: string
  suit: string
  reversed: boolean
  meaning: string
}

export interface TarotReading {
  kind: 'tarot'
  question: string
  spread: string
  /** Tells one draw from the next. */
  seed: string
  drawnAt: string
  cards: TarotCard[]
}

export interface BaziPillar {
  role: string
  ganZhi: string
  tenGod: string
  hidden: string[]
}

export interface BaziChart {
  kind: 'bazi'
  gender: string
  solarText: string
  lunarText: string | null
  timeUnknown: boolean
  pillars: BaziPillar[]
  dayMaster: string
  /** How often each element occurs. */
  wuxingCount: Record<string, number>
  lacking: string[]
  dominant: string
  kongWang: string | null
  dayNayin: string
  shensha: string[]
  luckStart: string
  luckDirection: string | null
  luckCycles: { ganZhi: string; startAge: number }[]
  currentYear: { year: number; ganZhi: string }
}

export interface HehunPerson {
  label: string
  gender: string
  yearGanZhi: string
  zodiac: string
  dayGanZhi: string
  dayMaster: string
  lacking: string[]
  dominant: string
}

export interface HehunMatch {
  kind: 'hehun'
  a: HehunPerson
  b: HehunPerson
  relations: string[]
  /** Scores run from 0 to 100. */
  dimensions: { name: string; score: number; note: string }[]
  total: number
  grade: string
}

export type DivinationPayload = TarotReading | BaziChart | HehunMatch

export interface Divination {
  kind: DivinationKind
  drawCount: number
  drawLimit: number | null
  payload: DivinationPayload
}
