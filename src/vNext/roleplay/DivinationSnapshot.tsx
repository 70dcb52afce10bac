import { type ComponentProps, lazy, Suspense } from 'react'

const Panels = lazy(() =>
  import('./divination/DivinationSnapshot').then(module => ({ default: module.DivinationSnapshot })),
)

/** The chart of a divination. Its drawings load with the first one. */
export function DivinationSnapshot(props: ComponentProps<typeof Panels>) {
  return (
    <Suspense>
      <Panels {...props} />
    </Suspense>
  )
}
