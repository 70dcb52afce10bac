import { isNativeApp } from '../../../core/device/platform'

/** Whether the text reached the clipboard. */
export async function copyToClipboard(text: string): Promise<boolean> {
  if (!text) return false
  if (!isNativeApp()) return (await writeInBrowser(text)) || copyTextFallback(text)
  return (await writeInShell(text)) || copyTextFallback(text) || (await writeInBrowser(text))
}

/** Copies through a hidden text area: works on plain http addresses too, where browsers offer no clipboard. */
export function copyTextFallback(text: string): boolean {
  const area = document.createElement('textarea')
  area.value = text
  area.readOnly = true
  area.style.cssText =
    'position:fixed;top:0;left:0;width:1px;height:1px;padding:0;border:0;outline:0;opacity:0;pointer-events:none'
  document.body.append(area)

  const focused = document.activeElement
  const selection = getSelection()
  const selected = selection?.rangeCount ? selection.getRangeAt(0) : null
  try {
    area.focus({ preventScroll: true })
    area.select()
    area.setSelectionRange(0, text.length)
    return document.execCommand('copy')
  } catch {
    return false
  } finally {
    area.remove()
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
    if (selected) {
      selection?.removeAllRanges()
      selection?.addRange(selected)
    }
  }
}

async function writeInBrowser(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text)
    return true
  } catch {
    // Missing, or refused; the caller has other ways.
    return false
  }
}

async function writeInShell(text: string): Promise<boolean> {
  try {
    const { Clipboard } = await import('@capacitor/clipboard')
    await Clipboard.write({ string: text })
    return true
  } catch {
    // An older shell without the plugin.
    return false
  }
}
