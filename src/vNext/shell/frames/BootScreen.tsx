import { type CSSProperties, useEffect, useState } from 'react'
import { isPageServed } from '../../core/diagnostics/pageServed'
import { clearResponseCaches, startCrashRecovery } from '../../core/diagnostics/recovery'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button } from '../kit/ui/buttons'
import { Spinner } from '../kit/ui/Spinner'
import { BOOT_ERROR_TEXTS, type BootErrorKind, classifyBootError } from './bootErrors'
import './bootScreen.css'

export const BOOT_SLOW_HINT_MS = 8000

/** A start that is over sooner shows no start screen. The page's own mark waits as long: see index.html. */
const CALM_START_MS = 1000

interface BootScreenProps {
  /** The raw message; an empty one is an error too. */
  readonly error?: string | undefined
  /** Known where the message alone would not tell. */
  readonly kind?: BootErrorKind | undefined
}

/** Shown while the application starts, and instead of it when it or a page fails. */
export function BootScreen({ error, kind }: BootScreenProps) {
  return error === undefined ? (
    <Starting />
  ) : (
    <div className="qc-boot">
      <StartFailed error={error} kind={kind ?? classifyBootError(error)} />
    </div>
  )
}

function Starting() {
  const { t } = useI18n()
  const [calmMs] = useState(() => CALM_START_MS - performance.now())
  const [isSlow, setIsSlow] = useState(false)
  const { isOffline, leave } = useLeaving()
  useEffect(() => {
    const timer = setTimeout(() => setIsSlow(true), BOOT_SLOW_HINT_MS)
    return () => clearTimeout(timer)
  }, [])

  return (
    <div className="qc-boot is-starting" style={{ '--calm': `${calmMs}ms` } as CSSProperties}>
      <Spinner size={24} />
      <p role="status">{t('正在启动栖川…')}</p>
      {isSlow && (
        <>
          <p role="status">
            {isOffline
              ? t(BOOT_ERROR_TEXTS.network)
              : t('比平时慢一些，可能是网络不稳。可以再等等，或者重新载入。')}
          </p>
          <Button variant="ghost" small onClick={() => leave(() => location.reload())}>
            {t('重新载入')}
          </Button>
        </>
      )}
    </div>
  )
}

function StartFailed({ error, kind }: { readonly error: string; readonly kind: BootErrorKind }) {
  const { t } = useI18n()
  const [showsDetails, setShowsDetails] = useState(false)
  const { isOffline, leave } = useLeaving()
  return (
    <>
      <p className="qc-boot-error" role="alert">
        {t(BOOT_ERROR_TEXTS[isOffline ? 'network' : kind])}
      </p>
      <div className="qc-boot-ways">
        <Button
          variant="primary"
          small
          onClick={() => leave(() => startCrashRecovery('启动/页面失败：用户点了重新载入'))}
        >
          {t('重新载入')}
        </Button>
        <Button variant="ghost" small onClick={() => leave(restartWithoutCaches)}>
          {t('清缓存后重进')}
        </Button>
      </div>
      <Button
        variant="text"
        small
        className="qc-boot-more"
        aria-expanded={showsDetails}
        onClick={() => setShowsDetails(!showsDetails)}
      >
        {t(showsDetails ? '收起详细信息' : '详细信息')}
      </Button>
      {showsDetails && <pre className="qc-boot-details">{error}</pre>}
    </>
  )
}

/** Leaves the page only for one that can be loaded: otherwise the user would end on the browser's error page. */
function useLeaving() {
  const [isOffline, setIsOffline] = useState(false)
  const leave = async (way: () => unknown) => {
    const isServed = await isPageServed()
    setIsOffline(!isServed)
    if (isServed) way()
  }
  return { isOffline, leave: (way: () => unknown) => void leave(way) }
}

async function restartWithoutCaches(): Promise<void> {
  await clearResponseCaches()
  // The new query makes the browser ask the server for the page instead of its own copy.
  location.replace(`${location.pathname}?_=${Math.floor(performance.now())}#/login`)
}
