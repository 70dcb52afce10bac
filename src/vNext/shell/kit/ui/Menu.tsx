/*
 * Shows a popup menu that is in the page only while open. Menu mounts OpenMenu when open is true
 * and unmounts it otherwise, so the handling of focus hangs on that: the effect moves focus into
 * the menu, and its cleanup gives it back to the anchor. The popup ref is shared by usePopover,
 * the first focus and the arrow handling in moveInMenu.
 */
import { type KeyboardEvent, type ReactNode, type RefObject, useEffect, useRef } from 'react'
import { classes } from './classes'
import './menu.css'
import { menuRows, moveInMenu } from './menuKeys'
import { usePopover } from './usePopover'

export interface MenuItem {
  /**
   * Also the React key of its row, so labels must differ within one menu.
   */
  readonly label: string
  readonly onSelect: () => void
  readonly icon?: ReactNode
  /** Given for choices: whether this one holds now. */
  readonly active?: boolean
  readonly disabled?: boolean
  /** Explains the choice, or why it cannot be made. */
  readonly title?: string | undefined
}

interface MenuProps {
  readonly open: boolean
  readonly onClose: () => void
  /** The button that opens it; give that `aria-haspopup="menu"` and `aria-expanded`. */
  readonly anchor: RefObject<HTMLElement | null>
  readonly label: string
  /** Shows the label above the items. */
  readonly titled?: boolean
  readonly items: readonly MenuItem[]
}

export function Menu(props: MenuProps) {
  return props.open && <OpenMenu {...props} />
}

function OpenMenu({ onClose, anchor, label, titled, items }: MenuProps) {
  const popup = useRef<HTMLDivElement>(null)
  usePopover({ open: true, onClose, anchor, popup })

  useEffect(() => {
    // Kept for the cleanup, when the ref may no longer hold the same element.
    const opener = anchor.current
    const rows = menuRows(popup.current)
    // Focus starts on the choice that holds now, else on the first row; without rows nothing is
    // focused.
    const row = rows.find(element => element.classList.contains('is-active')) ?? rows[0]
    row?.focus({ preventScroll: true })
    return () => opener?.focus({ preventScroll: true })
  }, [anchor])

  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === 'Tab') onClose()
    else moveInMenu(event, popup.current)
  }

  // An item whose active is undefined is a plain menuitem; false already makes it a radio item,
  // announced as not checked.
  return (
    <div ref={popup} className="qc-menu" role="menu" aria-label={label} tabIndex={-1} onKeyDown={onKeyDown}>
      {titled && <p aria-hidden="true">{label}</p>}
      {items.map(({ label: text, onSelect, icon, active, disabled, title }) => (
        <button
          key={text}
          type="button"
          className={classes(active && 'is-active')}
          {...(active === undefined
            ? { role: 'menuitem' }
            : { role: 'menuitemradio', 'aria-checked': active })}
          disabled={disabled}
          title={title}
          onClick={() => {
            // Closing comes first, so the menu is asked to close even if onSelect throws.
            onClose()
            onSelect()
          }}
        >
          {icon}
          {text}
        </button>
      ))}
    </div>
  )
}
