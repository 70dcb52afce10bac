import { Plus } from 'lucide-react'
import { useState } from 'react'
import type { AdminVideoSample } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { doneIfGone } from '../../../shell/kit/data/doneIfGone'
import { useUnfinished } from '../../../shell/kit/data/drafts'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'
import {
  Button,
  Card,
  ConfirmDialog,
  DataTable,
  Skeleton,
  StateBlock,
  useNarrow,
  useToast,
} from '../../../shell/kit/ui'
import { AdminLoaded, AdminPage } from '../../frame/AdminPage'
import { PublishingContext } from './PublishSwitch'
import { SAMPLE_CARD_COLUMNS, SAMPLE_COLUMNS } from './sampleColumns'
import { usePublishing } from './usePublishing'
import './samples.css'
import { SAMPLE_EDITOR } from './useSampleEditor'
import { VideoSampleEditor } from './VideoSampleEditor'

/** The films that show users what the video studio can do. */
export function AdminVideoSamplesPage() {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const isNarrow = useNarrow()
  /** `sample` is null for a new one. */
  const [opened, setOpened] = useState<{ readonly sample: AdminVideoSample | null } | null>(null)
  const list = useAsyncResource(() => admin.videoSamples(), [admin], { keepDataOnError: true })
  const [samples = [], changeSamples] = useLocalChanges(list.data)
  useUnfinished(
    SAMPLE_EDITOR,
    list.data,
    ({ id }) => id,
    sample => setOpened({ sample }),
    true,
  )
  const [unwantedId, setUnwantedId] = useState('')
  /** None once somebody else has removed it. */
  const unwanted = samples.find(({ id }) => id === unwantedId)

  /** Shows at once what the backend has answered. A new sample comes with the list, which knows its place. */
  const adopt = (changed: AdminVideoSample) => {
    changeSamples(known => known.map(sample => (sample.id === changed.id ? changed : sample)))
    list.reload()
  }
  const publishing = usePublishing({ onChanged: adopt, onFailed: list.reload })
  const { isBusy, press, leaving } = publishing
  const remove = useAction({
    send: ({ id }: AdminVideoSample) => admin.deleteVideoSample(id).catch(doneIfGone),
    onDone: (_, { id, title }) => {
      toast(t('已删除「{name}」', { name: title }))
      setUnwantedId('')
      changeSamples(known => known.filter(sample => sample.id !== id))
      list.reload()
    },
    // What the page shows may be out of date.
    onFail: () => void list.reload(),
    isRepeatable: true,
  })

  return (
    <AdminPage
      title={t('视频样品')}
      actions={
        <Button
          variant="primary"
          small
          disabled={list.status !== 'ready'}
          onClick={() => setOpened({ sample: null })}
        >
          <Plus size={16} className="qc-icon" />
          {t('新增样品')}
        </Button>
      }
    >
      <AdminLoaded state={list} skeleton={<Skeleton height={220} radius={16} />}>
        {() =>
          samples.length === 0 ? (
            <StateBlock
              title={t('还没有视频样品')}
              hint={t('点右上角「新增样品」登记第一条；传好成片再上架')}
            />
          ) : (
            <Card flush className="qc-admin-list" aria-label={t('视频样品列表')}>
              <PublishingContext value={{ isBusy, press }}>
                <DataTable
                  label={t(isNarrow ? '视频样品（卡片）' : '视频样品列表')}
                  className="qc-samples"
                  rows={samples}
                  idOf={({ id }) => id}
                  columns={SAMPLE_COLUMNS}
                  cardColumns={SAMPLE_CARD_COLUMNS}
                  rowHeight={77}
                  actions={sample => [
                    { label: t('编辑'), onSelect: () => setOpened({ sample }) },
                    {
                      label: t('删除'),
                      name: t('删除 {name}', { name: sample.title }),
                      danger: true,
                      disabled: remove.busy,
                      onSelect: () => setUnwantedId(sample.id),
                    },
                  ]}
                />
              </PublishingContext>
              <p className="qc-admin-note">
                {t(
                  '新建的样品先隐藏，传好成片再上架；上架后陈列在用户端「生成视频」的样品画廊。「试一试」按档位 id 在当前货架现查，查不到就只回填参数不切档。',
                )}
              </p>
            </Card>
          )
        }
      </AdminLoaded>
      {opened && (
        <VideoSampleEditor
          // As it is by now: a medium may have arrived although its answer was lost.
          sample={samples.find(({ id }) => id === opened.sample?.id) ?? opened.sample}
          onClose={() => setOpened(null)}
          onSaved={saved => {
            setOpened(null)
            adopt(saved)
          }}
          onUploaded={adopt}
        />
      )}
      <ConfirmDialog
        open={leaving !== null}
        title={t('下架「{title}」？', { title: leaving?.title ?? '' })}
        message={t('下架后用户端样品画廊立即不再陈列这条；样品与媒体都保留，随时可以重新上架。')}
        confirmText="下架"
        danger
        onConfirm={publishing.takeOut}
        onCancel={publishing.keep}
      />
      <ConfirmDialog
        open={unwanted !== undefined}
        title={t('删除「{title}」？', { title: unwanted?.title ?? '' })}
        message={t(
          '样品连同已上传的成片、封面、参考视频一起删除，无法恢复；用户端画廊立即看不到它。只是暂时不想陈列的话，用「下架」更合适。',
        )}
        confirmText="永久删除"
        danger
        pending={remove.busy}
        onConfirm={() => unwanted && remove.run(unwanted)}
        onCancel={() => setUnwantedId('')}
      />
    </AdminPage>
  )
}
