import { X } from 'lucide-react'
import { useState } from 'react'
import { isNativeApp } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { deviceStorage } from '../../core/storage/safe'
import { useWideLayout } from '../kit/routing/wideLayout'
import { IconButton } from '../kit/ui'
import { GETAPP_SNOOZE_KEY, installTargetFor, isGetAppSnoozeOver } from './installTarget'
import './install.css'

const TEXTS = {
  ios: { title: '把栖川放到主屏幕', line: '像 App 一样用，始终最新版', action: '看教程' },
  android: { title: '把栖川装到手机', line: '桌面一点就进，不用每次找网址', action: '去下载' },
} as const

export function InstallAppBanner() {
  const { t } = useI18n()
  const isWide = useWideLayout()
  const [target] = useState(() =>
    isNativeApp() ? null : installTargetFor(navigator.userAgent, runsStandalone()),
  )
  const [isDue, setDue] = useState(() => isGetAppSnoozeOver(deviceStorage.get(GETAPP_SNOOZE_KEY), Date.now()))
  if (!target || !isDue || isWide) return null

  const snooze = () => {
    deviceStorage.set(GETAPP_SNOOZE_KEY, String(Date.now()))
    setDue(false)
  }
  const texts = TEXTS[target.platform]
  return (
    <aside className="qc-getapp" aria-label={t('把栖川装到手机')}>
      <i className="qc-getapp-dot" aria-hidden="true" />
      <p>
        <b>{t(texts.title)}</b>
        <span>{t(texts.line)}</span>
      </p>
      <a className="qc-btn qc-btn-sm" href={target.url} target="_blank" rel="noopener noreferrer">
        {t(texts.action)}
      </a>
      <IconButton label={t('关闭')} onClick={snooze}>
        <X size={18} strokeWidth={1.7} aria-hidden="true" />
      </IconButton>
    </aside>
  )
}

function runsStandalone(): boolean {
  const isHomeScreenApp = 'standalone' in navigator && navigator.standalone === true
  return isHomeScreenApp || window.matchMedia?.('(display-mode: standalone)').matches === true
}
