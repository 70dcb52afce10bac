import { type ComponentType, type ReactNode, useEffect, useState } from 'react'

/** A component in a chunk of its own. */
export interface PartSource<Props> {
  /** The component itself, once it has been fetched. */
  readonly loaded: () => ComponentType<Props> | null
  /** Fetches it ahead: it then appears without its fallback. */
  readonly preload: () => Promise<void>
}

export function lazyPart<Name extends string, Props>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
): PartSource<Props> {
  let part: ComponentType<Props> | null = null
  return {
    loaded: () => part,
    preload: async () => {
      part ??= (await load())[name]
    },
  }
}

type PartState<Props> =
  | { readonly phase: 'loading' }
  | { readonly phase: 'shown'; readonly Part: ComponentType<Props> }
  | { readonly phase: 'failed'; readonly error: unknown }

function stateOf<Props>(source: PartSource<Props>): PartState<Props> {
  const Part = source.loaded()
  return Part ? { phase: 'shown', Part } : { phase: 'loading' }
}

type LazyPartProps<Props> = Props & {
  readonly source: PartSource<Props>
  readonly fallback?: ReactNode
}

/**
 * Shows a part the moment that it is there. (React's own `lazy` holds it back until its fallback has been in
 * sight for 300 ms.) A part that cannot be fetched throws here, and is asked for anew by the next one.
 */
export function LazyPart<Props extends object>({ source, fallback = null, ...rest }: LazyPartProps<Props>) {
  const [state, setState] = useState(() => stateOf(source))
  const isLoading = state.phase === 'loading'

  useEffect(() => {
    if (!isLoading) return
    let isWanted = true
    const settle = (next: PartState<Props>) => {
      if (isWanted) setState(next)
    }
    source.preload().then(
      () => settle(stateOf(source)),
      error => settle({ phase: 'failed', error }),
    )
    return () => {
      isWanted = false
    }
  }, [source, isLoading])

  if (state.phase === 'failed') throw state.error
  // The compiler cannot tell that what is left are the part's own props.
  return state.phase === 'shown' ? <state.Part {...(rest as unknown as Props)} /> : fallback
}
