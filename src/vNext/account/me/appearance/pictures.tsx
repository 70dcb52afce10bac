import type { ChatMode } from '../../../shell/kit/theme/appearance'
import { paletteAttribute, type ThemeMode, themeAttribute } from '../../../shell/kit/theme/theme'
import { classes } from '../../../shell/kit/ui'

/** A small page that wears the theme itself; the system's choice is half light, half dark. */
export function ThemePicture({ mode }: { readonly mode: ThemeMode }) {
  if (mode === 'system') {
    return (
      <span className="qc-face">
        <ThemePicture mode="light" />
        <ThemePicture mode="dark" />
      </span>
    )
  }
  return (
    <span className="qc-face" data-theme={themeAttribute(mode)} data-palette={paletteAttribute(mode)}>
      <i />
      <i />
      <i />
      <i />
      <i />
    </span>
  )
}

export function ChatModePicture({ mode }: { readonly mode: ChatMode }) {
  return (
    <span className={classes('qc-mode', `is-${mode}`)}>
      <i />
      <i />
      <i />
      <i />
    </span>
  )
}
