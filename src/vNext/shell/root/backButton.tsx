import { useEffect, useState } from 'react'
import { getNativePlatform } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { minimizeApp, onBackButton } from '../kit/device/appLifecycle'
import { runBackAction } from '../kit/routing/backTarget'
import { parseHashRoute } from '../kit/routing/route'
import { installIosBackSwipe } from '../kit/routing/swipe'

const EXIT_PRESS_WINDOW_MS = 2000

/** Connects the phone's back button and edge swipe. Answers whether the hint about a second press shows. */
export function useBackButton(): boolean {
  const [hintVisible, setHintVisible] = useState(false)

  useEffect(() => (getNativePlatform() === 'ios-app' ? installIosBackSwipe() : undefined), [])

  useEffect(() => {
    let lastPress = 0
    let timer: ReturnType<typeof setTimeout> | undefined
    const unsubscribe = onBackButton(() => {
      const { path, query } = parseHashRoute(window.location.hash)
      if (runBackAction(path, query)) return
      clearTimeout(timer)
      const now = Date.now()
      if (lastPress !== 0 && now - lastPress <= EXIT_PRESS_WINDOW_MS) {
        lastPress = 0
        setHintVisible(false)
        minimizeApp()
        return
      }
      lastPress = now
      setHintVisible(true)
      timer = setTimeout(() => setHintVisible(false), EXIT_PRESS_WINDOW_MS)
    })
    return () => {
      clearTimeout(timer)
      unsubscribe()
    }
  }, [])

  return hintVisible
}

export function ExitHint({ visible }: { visible: boolean }) {
  const { t } = useI18n()
  if (!visible) return null
  return (
    <output className="qc-toast qc-exit-hint" aria-live="polite">
      {t('再按一次返回退出')}
    </output>
  )
}
