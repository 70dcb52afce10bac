import { type ComponentType, lazy, useState } from 'react'

/** A page that is a chunk of its own. */
export interface PageSource {
  readonly Lazy: ComponentType
  /** The page itself, once it has been fetched. */
  readonly loaded: () => ComponentType | null
  readonly preload: () => Promise<void>
}

export function lazyPage<Name extends string>(
  load: () => Promise<Record<Name, ComponentType>>,
  name: Name,
): PageSource {
  let page: ComponentType | null = null
  const fetchPage = async () => {
    page = (await load())[name]
    return { default: page }
  }
  return {
    Lazy: lazy(fetchPage),
    loaded: () => page,
    preload: async () => {
      await fetchPage()
    },
  }
}

/** Renders a page that was fetched ahead at once, without a loading state. */
export function LazyPage({ source }: { source: PageSource }) {
  // Chosen once per mount: a later swap would mount the page anew.
  const [Page] = useState(() => source.loaded() ?? source.Lazy)
  return <Page />
}
