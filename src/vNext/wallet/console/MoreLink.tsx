import { ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { routeHref } from '../../shell/kit/routing/route'
import type { RoutePath } from '../../shell/kit/routing/routeInfo'

/** From a card's heading to the page that tells all of it. */
export function MoreLink({ to, children }: { to: RoutePath; children: ReactNode }) {
  return (
    <a className="qc-more" href={routeHref(to)}>
      {children}
      <ChevronRight size={14} className="qc-icon" />
    </a>
  )
}
