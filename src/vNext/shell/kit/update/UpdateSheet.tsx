import { useEffect, useState, useSyncExternalStore } from 'react'
import { APP_BUILD } from '../../../core/diagnostics/log'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BUILD_SETTINGS } from '../../../core/settings'
import { minimizeApp } from '../device/appLifecycle'
import { pushBackHandler } from '../routing/backStack'
import { Banner, Button, Sheet } from '../ui'
import { HAS_FAST_MIRROR } from './addresses'
import { isForcedUpdate, isIosShell, type UpdateEntry } from './check'
import { installUpdate } from './install'
import { openFastMirrorDownload, openInstallHelp } from './openPage'
import { UpdateProgress } from './UpdateProgress'
import { createUpdatePrompter } from './updatePrompt'
import { useUpdateStore } from './updateStore'
import './update.css'

const checksForUpdates = BUILD_SETTINGS.apiMode === 'live'

/** Offers a newer version of the phone app; mounted inside the phone shell only. */
export function UpdateSheet() {
  const { t } = useI18n()
  const [prompter] = useState(() => createUpdatePrompter())
  const { entry, open } = useSyncExternalStore(prompter.subscribe, prompter.read)
  const installing = useUpdateStore(state => state.installing)

  useEffect(() => (checksForUpdates ? prompter.start() : undefined), [prompter])

  const isForced = entry !== null && isForcedUpdate(entry)
  const isHeld = open && (isForced || installing)
  useEffect(() => (isHeld ? pushBackHandler(leaveApp) : undefined), [isHeld])

  if (!entry) return null
  return (
    <Sheet
      open={open}
      onClose={prompter.skip}
      dismissible={!isForced}
      closeDisabled={installing}
      title={isForced ? t('需要更新后继续使用') : t('发现新版本 v{name}', { name: entry.name })}
      footnote={t(isIosShell() ? '将打开 TestFlight 完成更新' : '下载完成后会先校验安装包，再打开系统安装器')}
    >
      <UpdateOffer entry={entry} isForced={isForced} onSkip={prompter.skip} />
    </Sheet>
  )
}

/** The back button of a phone must lead out of a sheet that cannot be closed; a download goes on behind it. */
function leaveApp(): boolean {
  minimizeApp()
  return true
}

interface UpdateOfferProps {
  readonly entry: UpdateEntry
  readonly isForced: boolean
  readonly onSkip: () => void
}

function UpdateOffer({ entry, isForced, onSkip }: UpdateOfferProps) {
  const { t } = useI18n()
  const installing = useUpdateStore(state => state.installing)
  const error = useUpdateStore(state => state.error)
  const isIos = isIosShell()

  const install = () => {
    installUpdate(entry).then(onSkip, () => {
      // The store's error stands above the buttons.
    })
  }
  return (
    <div className="qc-update">
      <p className="qc-hint">{t('当前版本 v{version}', { version: APP_BUILD.name })}</p>
      {isForced && (
        <Banner tone="danger">
          {t('当前版本已停止服务，请更新到 v{name} 后继续使用。', { name: entry.name })}
        </Banner>
      )}
      {entry.changelog && <p className="qc-update-notes">{entry.changelog}</p>}
      {error && <Banner tone="danger">{error}</Banner>}
      <div className="qc-update-actions">
        <Button variant="primary" block disabled={installing} onClick={install}>
          {t(isIos ? '前往 TestFlight 更新' : installing ? '正在下载并校验…' : '立即下载')}
        </Button>
        {!isForced && (
          <Button variant="ghost" block disabled={installing} onClick={onSkip}>
            {t('稍后再说')}
          </Button>
        )}
        {isForced && HAS_FAST_MIRROR && (
          <Button variant="ghost" block disabled={installing} onClick={() => void openFastMirrorDownload()}>
            {t('去高速节点下载')}
          </Button>
        )}
      </div>
      {!isIos && (
        <>
          <UpdateProgress totalHint={entry.size} />
          <Button variant="text" small onClick={() => void openInstallHelp()}>
            {t('安装被系统拦截？看安装帮助')}
          </Button>
        </>
      )}
    </div>
  )
}
