import { LampDesk, type LucideIcon, Monitor, Moon, Sun } from 'lucide-react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { SegmentedControl } from '../ui/SegmentedControl'
import { applyThemeMode, THEME_OPTIONS, type ThemeMode, useTheme } from './theme'

export const THEME_ICONS = {
  light: Sun,
  dark: Moon,
  night: LampDesk,
  system: Monitor,
} as const satisfies Record<ThemeMode, LucideIcon>

/** `compact` shows the icons alone. */
export function ThemeSwitch({ compact = false }: { readonly compact?: boolean }) {
  const { t } = useI18n()
  const { mode, setMode } = useTheme()
  const options = THEME_OPTIONS.map(({ id, label }) => {
    const Icon = THEME_ICONS[id]
    return { value: id, label: t(label), icon: <Icon className="qc-icon" size={14} aria-hidden /> }
  })
  return (
    <SegmentedControl
      label={t('界面主题')}
      options={options}
      value={mode}
      onChange={next => applyThemeMode(next, setMode)}
      iconsOnly={compact}
      block={compact}
    />
  )
}
