import type { ChatMode } from '../../../shell/theme/appearance'
import { paletteAttribute, type ThemeMode, themeAttribute } from '../../../shell/theme/theme'
import { classes } from '../../../shell/ui'

const Strokes = () => (
  <>
    <i />
    <i />
    <i />
    <i />
    <i />
  </>
)

/** A small page that wears the theme itself; the system's choice wears both. */
export function ThemePicture({ mode }: { readonly mode: ThemeMode }) {
  const theme = mode === 'system' ? 'light' : mode
  return (
    <span className="qc-face" data-theme={themeAttribute(theme)} data-palette={paletteAttribute(theme)}>
      <Strokes />
      {mode === 'system' && (
        <span className="qc-face" data-theme="dark">
          <Strokes />
        </span>
      )}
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
