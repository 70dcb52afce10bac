import type { Page } from '@playwright/test'

const CONTROLS = new Set([
  'button',
  'checkbox',
  'combobox',
  'link',
  'menuitem',
  'menuitemradio',
  'radio',
  'searchbox',
  'slider',
  'spinbutton',
  'switch',
  'tab',
  'textbox',
])

export interface Control {
  readonly role: string
  readonly name: string
  readonly isFocusable: boolean
}

/** What a screen reader offers to use on the page, as the browser tells it. */
export async function controlsOf(page: Page): Promise<Control[]> {
  const browser = await page.context().newCDPSession(page)
  const { nodes } = await browser.send('Accessibility.getFullAXTree')
  await browser.detach()
  return nodes.flatMap(({ ignored, role, name, properties = [] }) => {
    if (ignored || !CONTROLS.has(role?.value)) return []
    const has = (property: string) => properties.some(({ name, value }) => name === property && value.value)
    const isFocusable = has('focusable') || has('disabled')
    return [{ role: role?.value, name: name?.value ?? '', isFocusable }]
  })
}
