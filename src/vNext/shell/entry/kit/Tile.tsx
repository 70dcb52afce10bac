import type { ReactNode } from 'react'

/** One group of components, headed by their names in the code. */
export function Tile({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="kit-tile">
      <h2>{title}</h2>
      {children}
    </section>
  )
}

export const Line = ({ children }: { children: ReactNode }) => <div className="kit-line">{children}</div>
