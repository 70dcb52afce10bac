import type { ComponentProps } from 'react'
import { CODE_SHOP_URL } from '../../recharge/codeShop'
import { openPayUrl } from '../../recharge/payWindow'

/** The way to the outside shop; nothing where a deployment has none. */
export function CodeShopLink(props: Omit<ComponentProps<'a'>, 'href' | 'onClick'>) {
  if (!CODE_SHOP_URL) return null
  return (
    <a
      {...props}
      href={CODE_SHOP_URL}
      target="_blank"
      rel="noopener noreferrer"
      onClick={event => {
        // The phone shell must show the shop in its own browser, which remembers what was bought.
        event.preventDefault()
        openPayUrl(CODE_SHOP_URL)
      }}
    />
  )
}
