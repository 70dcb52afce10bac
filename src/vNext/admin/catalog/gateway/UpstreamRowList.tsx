import { memo, useDeferredValue } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Chip } from '../../../shell/kit/ui'
import { RowLots } from '../../../shell/kit/ui/table/RowLots'
import { channelTitle } from '../rules/channelNames'
import type { UpstreamRow } from './upstreamRows'

interface UpstreamRowListProps {
  readonly rows: readonly UpstreamRow[]
  readonly onOnboard: (name: string) => void
}

const ROW_HEIGHT = 56
const NO_ROWS: readonly UpstreamRow[] = []
const nameOf = ({ name }: UpstreamRow) => name

/** Drawn anew only with other rows: a gateway may offer hundreds. */
export const UpstreamRowList = memo(function UpstreamRowList({ rows, onOnboard }: UpstreamRowListProps) {
  // The dialog is there at once and as high as it will be; its rows follow.
  const drawn = useDeferredValue(rows, NO_ROWS)
  return (
    <div className="qc-pull-list">
      <RowLots
        rows={drawn}
        guessedRowHeight={ROW_HEIGHT}
        wordsOf={nameOf}
        draw={lot => lot.map(row => <Row key={row.name} row={row} onOnboard={onOnboard} />)}
      />
    </div>
  )
})

function Row({ row, onOnboard }: { readonly row: UpstreamRow } & Pick<UpstreamRowListProps, 'onOnboard'>) {
  const { t } = useI18n()
  const { name, channels, shelved } = row
  return (
    <div className="qc-pull-row">
      <div>
        <code className="qc-admin-code">{name}</code>
        {channels.length > 0 && (
          <span className="qc-admin-tags">
            {[...new Set(channels)].map(channel => (
              <span key={channel} title={t('岱衡渠道：{channel}', { channel: channelTitle(channel) })}>
                <Chip tone="neutral">{channelTitle(channel)}</Chip>
              </span>
            ))}
          </span>
        )}
      </div>
      {shelved.length > 0 ? (
        <small>
          {t('已上架：{names}', { names: shelved.map(({ displayName }) => displayName).join(t('、')) })}
        </small>
      ) : (
        <Button small onClick={() => onOnboard(name)}>
          {t('上架')}
        </Button>
      )}
    </div>
  )
}
