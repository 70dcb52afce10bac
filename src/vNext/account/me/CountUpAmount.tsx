import { useEffect, useState } from 'react'
import { Amount, prefersReducedMotion } from '../../shell/kit/ui'
import { countUpTexts } from './countUp'

const DURATION_MS = 550
const NOTHING_YET = '\u00a0'

/** An amount that counts up to the first text it gets; later ones stand there at once. */
export function CountUpAmount({ text }: { readonly text: string }) {
  const [first] = useState(text)
  const [counted, setCounted] = useState(() =>
    prefersReducedMotion() || !countUpTexts(text) ? text : NOTHING_YET,
  )

  useEffect(() => {
    const textAt = prefersReducedMotion() ? null : countUpTexts(first)
    if (!textAt) return
    let startedAt: number | undefined
    const draw = (now: number) => {
      startedAt ??= now
      const progress = (now - startedAt) / DURATION_MS
      setCounted(textAt(progress))
      if (progress < 1) frame = requestAnimationFrame(draw)
    }
    let frame = requestAnimationFrame(draw)
    return () => cancelAnimationFrame(frame)
  }, [first])

  return <Amount>{text === first ? counted : text}</Amount>
}
