/*
 * Paints a swatch for each listed colour token, straight from the CSS custom properties, so a
 * changed token shows here without an edit. The lists hold only the variable part of a token's
 * name, and that same text is the React key and the caption.
 */
import { Tile } from './Tile'

const SURFACES = ['sunken', 'page', 'card', 'raised', 'selected'] as const
const INKS = ['strong', 'body', 'muted', 'faint'] as const
/**
 * Each name needs two properties: `danger` reads `--danger-soft` as background and `--danger-ink`
 * as text. The solid `--gold` swatch is written out separately, beside the soft one from this
 * list.
 */
const MEANINGS = ['danger', 'warning', 'success', 'info', 'gold'] as const

export function Colours() {
  return (
    <Tile title="tokens.css">
      <div className="kit-swatches">
        {SURFACES.map(name => (
          <div key={name} style={{ background: `var(--surface-${name})`, color: 'var(--ink-strong)' }}>
            {name}
          </div>
        ))}
        {INKS.map(name => (
          <div key={name} style={{ background: `var(--ink-${name})`, color: 'var(--surface-raised)' }}>
            {name}
          </div>
        ))}
        <div style={{ background: 'var(--gold)', color: '#2f2715' }}>gold</div>
        {MEANINGS.map(name => (
          <div key={name} style={{ background: `var(--${name}-soft)`, color: `var(--${name}-ink)` }}>
            {name}
          </div>
        ))}
      </div>
    </Tile>
  )
}
