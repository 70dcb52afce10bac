import { Plus } from 'lucide-react'
import { useMemo, useState } from 'react'
import type { AdminModelGroup } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useUnfinished } from '../../../shell/kit/data/drafts'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../shell/kit/data/useKept'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'
import { Button, Card, DataTable, Skeleton, StateBlock, Switch, useNarrow } from '../../../shell/kit/ui'
import { AdminLoaded, AdminNoAccess, AdminPage } from '../../frame/AdminPage'
import { refusalOf } from '../../shared/refusal'
import { withRecord } from '../../shared/withRecord'
import { GroupQuestions } from './GroupQuestions'
import { GROUP_CARD_COLUMNS, GROUP_COLUMNS } from './groupColumns'
import './groups.css'
import { ModelGroupEditorDialog } from './ModelGroupEditorDialog'
import { useGroupActions } from './useGroupActions'
import { GROUP_EDITOR } from './useGroupEditor'

const idOf = ({ id }: AdminModelGroup) => id

/** The groups in which models are sold, each at a multiple of the plain prices. */
export function AdminModelGroupsPage() {
  const { t } = useI18n()
  const api = useApi()
  const isNarrow = useNarrow()
  const [showArchived, setShowArchived] = useKept('archived', false)
  /** Null in it is a new group. */
  const [editor, setEditor] = useState<{ readonly group: AdminModelGroup | null } | null>(null)
  const read = useAsyncResource(
    () => (showArchived ? api.admin.modelGroups(true) : api.admin.modelGroups()),
    [api, showArchived],
    { keepDataOnError: true },
  )
  const refusal = refusalOf(read)
  const [known = [], change] = useLocalChanges(read.data)
  const groups = useMemo(
    () => known.filter(({ archivedAt }) => showArchived || !archivedAt),
    [known, showArchived],
  )
  useUnfinished(GROUP_EDITOR, read.data, idOf, group => setEditor({ group }))
  // Anew for each editor: by the id that a model had before, it could not be added.
  const allModels = useAsyncResource(() => api.admin.models(), [api, editor], { keepDataOnError: true })
  const actions = useGroupActions({
    edit: group => setEditor({ group }),
    onChanged: changed => {
      change(now => now.map(changed))
      read.reload()
    },
  })

  return (
    <AdminPage
      title={t('模型分组')}
      actions={
        <Button
          variant="primary"
          small
          disabled={read.status !== 'ready'}
          onClick={() => setEditor({ group: null })}
        >
          <Plus size={16} className="qc-icon" />
          {t('新建分组')}
        </Button>
      }
    >
      {refusal ? (
        <AdminNoAccess error={refusal} />
      ) : (
        <Card flush className="qc-admin-list" aria-label={t('模型分组')}>
          <div className="qc-toolbar qc-groups-tools">
            <p>{t('分组 = 定价视图：最终价 = 模型基础价 × 组倍率')}</p>
            {/* biome-ignore lint/a11y/noLabelWithoutControl: the switch is the control */}
            <label>
              {t('显示已停用')}
              <Switch small label={t('显示已停用分组')} checked={showArchived} onChange={setShowArchived} />
            </label>
          </div>
          <AdminLoaded state={read} skeleton={<Skeleton height={280} radius={0} />}>
            {() =>
              groups.length === 0 ? (
                <StateBlock title={t('还没有模型分组')} hint={t('点右上角「新建分组」创建第一个定价分组')} />
              ) : (
                <DataTable
                  label={t(isNarrow ? '模型分组（卡片）' : '模型分组')}
                  className="qc-pricegroups is-top"
                  rows={groups}
                  idOf={idOf}
                  columns={GROUP_COLUMNS}
                  cardColumns={GROUP_CARD_COLUMNS}
                  actions={actions.actionsOf}
                />
              )
            }
          </AdminLoaded>
          <p className="qc-admin-note">
            {t(
              '用户端「选择模型」按分组展示折后价（所见即所付）；改倍率只影响新请求，进行中请求按请求时价格结算（服务端保证）。',
            )}
          </p>
        </Card>
      )}
      <GroupQuestions actions={actions} />
      {editor && (
        <ModelGroupEditorDialog
          group={editor.group}
          existingIds={known.map(idOf)}
          allModels={allModels}
          onClose={() => setEditor(null)}
          onFailed={read.reload}
          onSaved={group => {
            setEditor(null)
            change(now => withRecord(now, group))
            read.reload()
          }}
        />
      )}
    </AdminPage>
  )
}
