import { useMemo, useState } from 'react'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'
import {
  Card,
  ConfirmDialog,
  DataTable,
  Skeleton,
  StateBlock,
  useNarrow,
  useToast,
} from '../../../shell/kit/ui'
import { AdminLoaded, AdminPage } from '../../frame/AdminPage'
import { withRecord } from '../../shared/withRecord'
import { BroadcastForm } from './BroadcastForm'
import { broadcastColumns } from './broadcastColumns'
import './broadcast.css'
import type { Broadcast, BroadcastChannel } from './channels'

interface BroadcastPageProps {
  readonly channel: BroadcastChannel
}

/** Where staff speaks to all users at once, above what was said so far. */
export function BroadcastPage({ channel }: BroadcastPageProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const isNarrow = useNarrow()
  const { kind, texts } = channel
  const [unwantedId, setUnwantedId] = useState('')
  const read = useAsyncResource(() => channel.load(api), [api, channel], { keepDataOnError: true })
  const [records = [], changeRecords] = useLocalChanges(read.data)
  /** None once it is taken back, be it by somebody else. */
  const unwanted = records.find(({ id, status }) => id === unwantedId && status === 'published')
  const columns = useMemo(() => broadcastColumns(kind), [kind])

  const retract = useAction({
    send: ({ id }: Broadcast) => channel.retract(api, id),
    onDone: retracted => {
      toast(t(texts.retracted))
      setUnwantedId('')
      changeRecords(known => withRecord(known, retracted))
      read.reload()
    },
    isRepeatable: true,
  })

  return (
    <AdminPage title={t(texts.title)}>
      <BroadcastForm
        channel={channel}
        onPublished={created => {
          // A list that was loaded after a lost answer may hold it already.
          changeRecords(known => [created, ...known.filter(({ id }) => id !== created.id)])
          read.reload()
        }}
      />
      <AdminLoaded state={read} skeleton={<Skeleton height={220} radius={16} />}>
        {() =>
          records.length === 0 ? (
            <StateBlock title={t(texts.empty)} hint={t(texts.emptyHint)} />
          ) : (
            <Card flush className="qc-admin-list qc-broadcasts" aria-label={t(texts.history)}>
              <DataTable
                label={t(isNarrow ? texts.historyCards : texts.history)}
                rows={records}
                idOf={({ id }) => id}
                {...columns}
                className="is-top"
                rowHeight={75}
                actions={record =>
                  record.status === 'published'
                    ? [{ label: t('撤下'), danger: true, onSelect: () => setUnwantedId(record.id) }]
                    : []
                }
              />
              <p className="qc-admin-note">{t(texts.footnote)}</p>
            </Card>
          )
        }
      </AdminLoaded>
      <ConfirmDialog
        open={unwanted !== undefined}
        title={t(texts.retractTitle)}
        message={t(texts.retractMessage)}
        confirmText="撤下"
        danger
        pending={retract.busy}
        onConfirm={() => unwanted && retract.run(unwanted)}
        onCancel={() => setUnwantedId('')}
      />
    </AdminPage>
  )
}
