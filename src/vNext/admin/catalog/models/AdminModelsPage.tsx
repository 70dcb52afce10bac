/*
 * Runs the admin page of the model shelf. It loads the model list, the module defaults, the price
 * groups, the price settings and the upstream names side by side, and hands them to the defaults
 * card, the catalogue and the dialogs. Changes made in any of these end in a reload of the list,
 * which is the one source of the rows. The cards are drawn from a deferred bundle, while the
 * dialogs and header buttons read the current state.
 */
import { CloudDownload, Plus } from 'lucide-react'
import { useDeferredValue, useMemo, useState } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useUnfinished } from '../../../shell/kit/data/drafts'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { Button, Skeleton } from '../../../shell/kit/ui'
import { AdminLoaded, AdminPage } from '../../frame/AdminPage'
import { ModelEditor } from '../editor/ModelEditor'
import { MODEL_EDITOR } from '../editor/useModelEditor'
import { UpstreamModelPullDialog } from '../gateway/UpstreamModelPullDialog'
import { markupInForce } from '../rules/priceFloor'
import { DeleteModelDialog } from './DeleteModelDialog'
import { ModelCatalogue } from './ModelCatalogue'
import { ModuleDefaultsCard } from './ModuleDefaultsCard'
import { StatusSwitchDialogs } from './StatusSwitchDialogs'
import { useAppDefault } from './useAppDefault'
import { STALE_SHELF_TEXT, useModelActions } from './useModelActions'
import { useModelRemoval } from './useModelRemoval'
import { useModuleDefaults } from './useModuleDefaults'
import { useStatusSwitch } from './useStatusSwitch'

/** What lies over the list. */
type OpenDialog =
  | { readonly kind: 'pull' }
  | { readonly kind: 'edit'; readonly model: AdminModel }
  | { readonly kind: 'create'; readonly upstreamName?: string }

export function AdminModelsPage() {
  const { t } = useI18n()
  const api = useApi()
  // One state for three dialogs, so pulling, editing and creating can never lie over each other.
  // Choosing a name in the pull dialog swaps it for the editor in a single step.
  const [dialog, setDialog] = useState<OpenDialog | null>(null)
  const close = () => setDialog(null)

  // Rows survive a failed reload, and the status then tells that they are old; see isStale.
  const list = useAsyncResource(() => api.admin.models(), [api], { keepDataOnError: true })
  const defaults = useModuleDefaults(list.data)
  const priceGroups = useAsyncResource(() => api.admin.modelGroups(), [api], { keepDataOnError: true })
  const priceSync = useAsyncResource(() => api.admin.priceSyncSettings(), [api])
  // Loaded once here and shared by the pull dialog and the editor. Names may repeat, so the Set
  // keeps the first of each in its order.
  const upstream = useAsyncResource(async () => {
    const { names, channels } = await api.admin.upstreamModels()
    return { names: [...new Set(names)], channels }
  }, [api])
  // Empty until the groups have arrived; tags show the bare id meanwhile. Kept by useMemo because
  // a new Map would make the catalogue rebuild its columns.
  const groupNames = useMemo(
    () => new Map(priceGroups.data?.map(({ id, name }) => [id, name])),
    [priceGroups.data],
  )
  const markupMicros = markupInForce(priceSync.data)
  const models = list.data ?? []

  // Brings back an editor that was left with unfinished input: over its model when there is one,
  // otherwise as a new model.
  useUnfinished(
    MODEL_EDITOR,
    list.data,
    ({ id }) => id,
    model => setDialog(model ? { kind: 'edit', model } : { kind: 'create' }),
    true,
  )

  const switching = useStatusSwitch(list.reload)
  const removal = useModelRemoval({ reloadList: list.reload, reloadGroups: priceGroups.reload })
  // Editing over old rows could overwrite what somebody else has changed, so any status but
  // "ready" locks the header buttons and is passed on to the row actions.
  const isStale = list.status !== 'ready'
  const actions = useModelActions({
    isStale,
    edit: model => setDialog({ kind: 'edit', model }),
    switching,
    appDefault: useAppDefault(list.reload),
    removal,
  })
  // List, defaults and catalogue props are deferred as one value, so the two cards never mix an
  // old list with newer actions or prices.
  const latest = useMemo(
    () => ({ list, defaults, catalogue: { groupNames, markupMicros, actions } }),
    [list, defaults, groupNames, markupMicros, actions],
  )
  // A thousand models take their time to draw: whatever is pressed meanwhile goes first.
  const shown = useDeferredValue(latest)
  const headerButton = { small: true, disabled: isStale, title: isStale ? t(STALE_SHELF_TEXT) : undefined }

  return (
    <AdminPage
      title={t('模型与价格')}
      actions={
        <>
          <Button {...headerButton} onClick={() => setDialog({ kind: 'pull' })}>
            <CloudDownload size={15} className="qc-icon" />
            {t('拉取岱衡模型')}
          </Button>
          <Button {...headerButton} variant="primary" onClick={() => setDialog({ kind: 'create' })}>
            <Plus size={15} className="qc-icon" />
            {t('新增模型')}
          </Button>
        </>
      }
    >
      <AdminLoaded state={shown.list} skeleton={<Skeleton height={280} radius={16} />}>
        {models => (
          <>
            <ModuleDefaultsCard models={models} defaults={shown.defaults} onChanged={list.reload} />
            <ModelCatalogue models={models} {...shown.catalogue} />
          </>
        )}
      </AdminLoaded>

      {dialog?.kind === 'pull' && (
        <UpstreamModelPullDialog
          upstream={upstream}
          shelf={models}
          onClose={close}
          onOnboard={upstreamName => setDialog({ kind: 'create', upstreamName })}
        />
      )}
      {(dialog?.kind === 'edit' || dialog?.kind === 'create') && (
        <ModelEditor
          model={dialog.kind === 'edit' ? dialog.model : null}
          presetUpstream={dialog.kind === 'create' ? dialog.upstreamName : null}
          existingIds={models.map(({ id }) => id)}
          upstream={upstream}
          markupMicros={markupMicros}
          onClose={close}
          onSaved={() => {
            // The editor closes at once; the saved values show up in the row when the reload has
            // answered.
            close()
            list.reload()
          }}
          reloadList={list.reload}
        />
      )}
      <StatusSwitchDialogs switching={switching} />
      <DeleteModelDialog removal={removal} />
    </AdminPage>
  )
}
