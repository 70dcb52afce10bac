import type { Divination } from '../../core/api/types'
import { FourPillarsPanel } from './FourPillarsPanel'
import './lamplight.css'
import { MarriageMatchPanel } from './MarriageMatchPanel'
import { TarotSpreadPanel } from './TarotSpreadPanel'

/** The chart that the backend cast. */
export function DivinationSnapshot({ snapshot }: { readonly snapshot: Divination }) {
  const { payload, drawCount, drawLimit } = snapshot
  if (!payload) return null
  switch (payload.kind) {
    case 'tarot':
      return <TarotSpreadPanel payload={payload} drawCount={drawCount} drawLimit={drawLimit} />
    case 'bazi':
      return <FourPillarsPanel payload={payload} />
    default:
      return <MarriageMatchPanel payload={payload} />
  }
}
