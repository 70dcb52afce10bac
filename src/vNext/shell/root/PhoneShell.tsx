import { useEffect } from 'react'
import { getApiLineManager } from '../../core/lines'
import { onAppResume } from '../kit/device/appLifecycle'
import { setNativeStatusBarStyle, startStatusBarSync } from '../kit/device/statusBar'
import { type ResolvedTheme, THEME_COLORS, themeAttribute } from '../kit/theme/theme'
import { ExitHint, useBackButton } from './backButton'

interface PhoneShellProps {
  readonly theme: ResolvedTheme
  readonly booted: boolean
}

/** What the phone shell has and browsers lack: a status bar, a back button, several lines to the backend. */
export function PhoneShell({ theme, booted }: PhoneShellProps) {
  useEffect(() => {
    setNativeStatusBarStyle(themeAttribute(theme) === 'dark', THEME_COLORS[theme])
  }, [theme])
  useEffect(startStatusBarSync, [])
  useEffect(() => {
    if (!booted) return
    return onAppResume(() => {
      void getApiLineManager()?.probe('回前台')
    })
  }, [booted])
  return <ExitHint visible={useBackButton()} />
}
