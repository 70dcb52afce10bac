import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useRunGuard } from '../../../shell/kit/data/useRunGuard'
import { copyToClipboard } from '../../../shell/kit/device/clipboard'
import { Banner, Button, FieldError, Spinner, useToast } from '../../../shell/kit/ui'
import {
  fetchUpdateManifest,
  installUpdate,
  pickAvailableUpdate,
  type UpdateEntry,
  UpdateProgress,
  useUpdateStore,
} from '../../../shell/kit/update'

type Check =
  | { readonly phase: 'idle' | 'checking' | 'current' | 'failed' }
  | { readonly phase: 'found'; readonly update: UpdateEntry }

/** The phone shell's own search for a newer version. */
export function UpdateCheck({ onInstalled }: { readonly onInstalled: () => void }) {
  const { t } = useI18n()
  const [check, setCheck] = useState<Check>({ phase: 'idle' })
  const startRun = useRunGuard()

  const search = async () => {
    const isWanted = startRun()
    setCheck({ phase: 'checking' })
    const next = await findUpdate()
    if (isWanted()) setCheck(next)
  }

  switch (check.phase) {
    case 'idle':
      return (
        <Button variant="ghost" onClick={search}>
          {t('检查更新')}
        </Button>
      )
    case 'checking':
      return (
        <Button variant="ghost" disabled>
          <Spinner size={16} />
          {t('正在检查…')}
        </Button>
      )
    case 'current':
      return <p role="status">{t('当前已是最新版本')}</p>
    case 'failed':
      return (
        <>
          <FieldError>{t('更新清单校验或网络请求失败，请稍后重试')}</FieldError>
          <Button variant="ghost" small onClick={search}>
            {t('重试')}
          </Button>
        </>
      )
    case 'found':
      return <UpdateOffer update={check.update} onInstalled={onInstalled} />
  }
}

async function findUpdate(): Promise<Check> {
  try {
    const update = await pickAvailableUpdate(await fetchUpdateManifest())
    return update ? { phase: 'found', update } : { phase: 'current' }
  } catch {
    // The manifest's own check has written the cause into the diagnostics log.
    return { phase: 'failed' }
  }
}

interface UpdateOfferProps {
  readonly update: UpdateEntry
  readonly onInstalled: () => void
}

function UpdateOffer({ update, onInstalled }: UpdateOfferProps) {
  const { t } = useI18n()
  const toast = useToast()
  const { installing, error } = useUpdateStore()
  const startRun = useRunGuard()

  const install = async () => {
    const isWanted = startRun()
    try {
      await installUpdate(update)
      if (isWanted()) onInstalled()
    } catch {
      // The store's error stands below the buttons.
    }
  }
  const copyLink = async () => {
    const isCopied = await copyToClipboard(update.apk)
    toast(t(isCopied ? '已复制下载链接' : '复制失败，请长按链接手动复制'))
  }
  return (
    <div className="qc-about-update">
      <b>{t('发现新版本 v{v}', { v: update.name })}</b>
      <Button variant="primary" block disabled={installing} onClick={install}>
        {installing && <Spinner size={16} />}
        {t(installing ? '下载并校验中…' : '下载新版本')}
      </Button>
      <Button variant="ghost" block disabled={installing} onClick={copyLink}>
        {t('复制链接')}
      </Button>
      {error && <Banner tone="danger">{error}</Banner>}
      <UpdateProgress totalHint={update.size} />
    </div>
  )
}
