import { APP_BUILD } from '../../../core/diagnostics/log'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { Button, Chip, Sheet, Skeleton, StateBlock } from '../../../shell/kit/ui'
import { type ChangelogEntry, loadChangelog, sameVersion } from './changelog'
import './about.css'

interface ChangelogSheetProps {
  readonly open: boolean
  readonly onClose: () => void
}

export function ChangelogSheet({ open, onClose }: ChangelogSheetProps) {
  const { t } = useI18n()
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('版本更新记录')}
      footnote={t('当前版本 v{v}', { v: APP_BUILD.name })}
    >
      <Changelog />
    </Sheet>
  )
}

function Changelog() {
  const { t } = useI18n()
  const { status, data, reload } = useAsyncResource(loadChangelog, [])
  if (status === 'loading') {
    return (
      <div className="qc-stack" role="status" aria-label={t('加载中')}>
        <Skeleton height={64} radius={12} />
        <Skeleton height={64} radius={12} />
        <Skeleton height={64} radius={12} />
      </div>
    )
  }
  if (status === 'error') {
    return (
      <StateBlock
        title={t('更新记录暂时拿不到')}
        hint={t('网络不稳或记录还没发布，稍后再试')}
        action={
          <Button variant="ghost" small onClick={reload}>
            {t('重试')}
          </Button>
        }
      />
    )
  }
  if (data.length === 0) {
    return <StateBlock title={t('还没有更新记录')} hint={t('第一条日志发布后会出现在这里')} />
  }
  return (
    <div className="qc-stack">
      {!data.some(isCurrent) && (
        <p className="qc-hint" role="status">
          {t('更新记录里还没有当前版本 v{v}，下面是已发布的记录。', { v: APP_BUILD.name })}
        </p>
      )}
      {data.map((entry, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes, and a version may stand twice
        <Release key={index} entry={entry} />
      ))}
    </div>
  )
}

const isCurrent = ({ version }: ChangelogEntry) => sameVersion(version, APP_BUILD.name)

function Release({ entry }: { readonly entry: ChangelogEntry }) {
  const { t } = useI18n()
  return (
    <section className="qc-release">
      <h3>
        {entry.version && `v${entry.version.replace(/^v/i, '')}`}
        {isCurrent(entry) && <Chip>{t('当前版本')}</Chip>}
        <small>{entry.date}</small>
      </h3>
      <ul>
        {entry.highlights.map(highlight => (
          <li key={highlight}>{highlight}</li>
        ))}
      </ul>
    </section>
  )
}
