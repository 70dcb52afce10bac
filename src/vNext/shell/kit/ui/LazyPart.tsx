import { type ComponentType, type ReactNode, useEffect, useState } from 'react'
import { claimFailure, fetchPart } from '../../../core/diagnostics/missingPart'
import { whenIdle } from '../device/timing'

/** A component in a chunk of its own. */
export interface PartSource<Props> {
  /** The component itself, once it has been fetched. */
  readonly loaded: () => ComponentType<Props> | null
  /** Fetches it ahead: it then appears without its fallback. A failure concerns nobody but the caller. */
  readonly preload: () => Promise<void>
}

export function lazyPart<Name extends string, Props>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
): PartSource<Props> {
  let part: ComponentType<Props> | null = null
  let underway: Promise<void> | null = null
  const fetchOnce = async () => {
    try {
      part ??= (await load())[name]
    } catch (error) {
      claimFailure(error)
      throw error
    }
  }
  return {
    loaded: () => part,
    preload: () => {
      underway ??= fetchOnce().finally(() => {
        underway = null
      })
      return underway
    },
  }
}

type PartState<Props> =
  | { readonly phase: 'loading' }
  | { readonly phase: 'shown'; readonly Part: ComponentType<Props> }
  /** The network is missing. */
  | { readonly phase: 'offline' }
  /** Could not be fetched ahead; nobody has asked for it yet. */
  | { readonly phase: 'postponed' }
  /** The page is about to load a newer build. */
  | { readonly phase: 'leaving' }
  | { readonly phase: 'failed'; readonly error: unknown }

function stateOf<Props>(source: PartSource<Props>): PartState<Props> {
  const Part = source.loaded()
  return Part ? { phase: 'shown', Part } : { phase: 'loading' }
}

async function fetchState<Props>(source: PartSource<Props>, ahead: boolean): Promise<PartState<Props>> {
  try {
    if (ahead) await source.preload()
    else {
      const outcome = await fetchPart(source.preload)
      if (outcome !== 'fetched') return { phase: outcome }
    }
    return stateOf(source)
  } catch (error) {
    return ahead ? { phase: 'postponed' } : { phase: 'failed', error }
  }
}

type LazyPartProps<Props> = Props & {
  readonly source: PartSource<Props>
  readonly fallback?: ReactNode
  /** Takes its place while the network is missing. Without it the fallback stays. */
  readonly offline?: (retry: () => void) => ReactNode
  /** Nobody has asked for it yet: where it cannot be fetched, nothing happens until somebody does. */
  readonly ahead?: boolean
}

/**
 * Shows a part the moment that it is there. (React's own `lazy` holds it back until its fallback has been in
 * sight for 300 ms.) A part that is out of reach comes in its place once the network is back; one that is
 * broken throws here, and is asked for anew by the next one.
 */
export function LazyPart<Props extends object>({
  source,
  fallback = null,
  offline,
  ahead = false,
  ...rest
}: LazyPartProps<Props>) {
  const [state, setState] = useState(() => stateOf(source))
  const { phase } = state
  const isLoading = phase === 'loading'
  const isOutOfReach = phase === 'offline' || phase === 'postponed'
  if (phase === 'postponed' && !ahead) setState({ phase: 'loading' })

  useEffect(() => {
    if (!isLoading) return
    let isWanted = true
    const load = () => {
      void fetchState(source, ahead).then(next => {
        if (isWanted) setState(next)
      })
    }
    // What nobody has asked for waits for what somebody has.
    const cancel = ahead ? whenIdle(load) : load()
    return () => {
      isWanted = false
      cancel?.()
    }
  }, [source, isLoading, ahead])

  useEffect(() => {
    if (!isOutOfReach) return
    const retry = () => setState({ phase: 'loading' })
    window.addEventListener('online', retry)
    return () => window.removeEventListener('online', retry)
  }, [isOutOfReach])

  if (phase === 'failed') throw state.error
  if (phase === 'offline' && offline) return offline(() => setState({ phase: 'loading' }))
  // The compiler cannot tell that what is left are the part's own props.
  return phase === 'shown' ? <state.Part {...(rest as unknown as Props)} /> : fallback
}
