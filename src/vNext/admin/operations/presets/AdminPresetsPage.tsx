import { Plus } from 'lucide-react'
import { useState } from 'react'
import type { AdminPreset } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { API_ERROR_CODES, isApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { createActionKeys } from '../../../shell/kit/data/actionKeys'
import { doneIfGone } from '../../../shell/kit/data/doneIfGone'
import { useUnfinished } from '../../../shell/kit/data/drafts'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../shell/kit/data/useKept'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'
import { Button, Card, Choice, ConfirmDialog, Loaded, useToast } from '../../../shell/kit/ui'
import { AdminNoAccess, AdminPage } from '../../frame/AdminPage'
import { withRecord } from '../../shared/withRecord'
import { PRESET_EDITOR, PresetEditor } from './PresetEditor'
import { PresetTable } from './PresetTable'
import './presets.css'

const FILTERS = [
  ['all', '全部'],
  ['scene', '场景'],
  ['command', '指令'],
] as const

/** The scenes and commands that every user finds in the chat. */
export function AdminPresetsPage() {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [filter, setFilter] = useKept<(typeof FILTERS)[number][0]>('kind', 'all')
  const [unwantedId, setUnwantedId] = useState<string | null>(null)
  const read = useAsyncResource(() => api.admin.presets(), [api], { keepDataOnError: true })
  const [presets = [], changePresets] = useLocalChanges(read.data)

  /** Shows at once what the backend has answered; the order of the list is its own affair. */
  const adopt = (changed: AdminPreset) => {
    changePresets(known => withRecord(known, changed))
    read.reload()
  }
  const [opened, setOpened] = useState<{ readonly preset: AdminPreset | null } | null>(null)
  const [keys] = useState(() => createActionKeys(PRESET_EDITOR, 'unchanged'))
  useUnfinished(
    PRESET_EDITOR,
    read.data,
    ({ id }) => id,
    preset => setOpened({ preset }),
    true,
  )
  const turn = useAction({
    send: ({ id, status }: AdminPreset) =>
      api.admin.updatePreset(id, { status: status === 'published' ? 'hidden' : 'published' }),
    targetOf: ({ id }) => id,
    onDone: changed => {
      toast(t(changed.status === 'published' ? '已上架' : '已隐藏，用户端不再显示'))
      adopt(changed)
    },
    // Somebody else may have deleted it.
    onFail: () => void read.reload(),
  })
  const remove = useAction({
    send: ({ id }: AdminPreset) => api.admin.deletePreset(id).catch(doneIfGone),
    onDone: (_, { id }) => {
      toast(t('已删除'))
      changePresets(known => known.filter(preset => preset.id !== id))
      read.reload()
    },
    isRepeatable: true,
  })

  // The question ends by itself once its preset is gone.
  const unwanted = presets.find(({ id }) => id === unwantedId)

  const title = t('场景预设')
  if (isApiError(read.error) && read.error.code === API_ERROR_CODES.FORBIDDEN) {
    return (
      <AdminPage title={title}>
        <AdminNoAccess error={read.error} />
      </AdminPage>
    )
  }
  return (
    <AdminPage
      title={title}
      actions={
        <Button variant="primary" small onClick={() => setOpened({ preset: null })}>
          <Plus size={16} className="qc-icon" />
          {t('新建')}
        </Button>
      }
    >
      <Card flush className="qc-admin-list" aria-label={title}>
        <div className="qc-toolbar">
          {FILTERS.map(([kind, label]) => (
            <Choice key={kind} active={kind === filter} onClick={() => setFilter(kind)}>
              {t(label)}
            </Choice>
          ))}
        </div>
        <Loaded state={read} noticeAlign="flush">
          {() => (
            <PresetTable
              presets={presets}
              filter={filter}
              turningId={turn.busyTarget}
              onEdit={preset => setOpened({ preset })}
              onTurn={turn.run}
              onRemove={({ id }) => setUnwantedId(id)}
            />
          )}
        </Loaded>
      </Card>
      {opened && (
        <PresetEditor
          preset={opened.preset}
          keys={keys}
          onClose={() => setOpened(null)}
          onSaved={preset => {
            toast(t('已保存'))
            setOpened(null)
            adopt(preset)
          }}
        />
      )}
      <ConfirmDialog
        open={unwanted !== undefined}
        title={t('删除这条？')}
        message={t('「{name}」删除后用户端立即不见；已用它开过的会话不受影响', {
          name: unwanted?.name ?? '',
        })}
        confirmText="删除"
        danger
        pending={remove.busy}
        onConfirm={() => unwanted && remove.run(unwanted)}
        onCancel={() => setUnwantedId(null)}
      />
    </AdminPage>
  )
}
