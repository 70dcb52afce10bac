import type { ComponentProps } from 'react'
import { LazyPart, lazyPart } from '../shell/kit/ui/LazyPart'
import type { DivinationSnapshot as Panels } from './divination/DivinationSnapshot'

const panels = lazyPart(() => import('./divination/DivinationSnapshot'), 'DivinationSnapshot')

/** The chart of a divination. Its drawings load with the first one. */
export function DivinationSnapshot(props: ComponentProps<typeof Panels>) {
  return <LazyPart source={panels} {...props} />
}
