/*
 * Puts together the page on which a user makes, inspects, copies and changes API keys. The loaded
 * list decides between skeletons, an error, an empty state and the key rows. A press in a row
 * either opens a sheet, raises a question or acts at once; a confirmed question is carried out by
 * the key operations, which close it when they settle. Creation and rotation both end in the sheet
 * for new secrets. The sheets, the endpoint card and the copying of secrets share one copy desk,
 * and the model shelf is shared likewise.
 */
import { Plus } from 'lucide-react'
import { useDeferredValue, useEffect, useMemo, useState } from 'react'
import { useSession } from '../../core/contexts'
import { isNativeApp } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useUnfinished } from '../../shell/kit/data/drafts'
import { useKept } from '../../shell/kit/data/useKept'
import { useLatest } from '../../shell/kit/data/useLatest'
import { dismissFeatureSpotlight } from '../../shell/kit/guides/marks'
import { backTargetFor } from '../../shell/kit/routing/backTarget'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import { useWideLayout } from '../../shell/kit/routing/wideLayout'
import { Button, CacheStatus, ErrorState, PageHeader, Screen, Skeleton, StateBlock } from '../../shell/kit/ui'
import './apiKeysPage.css'
import { EndpointCard } from './EndpointCard'
import { CreateApiKeySheet } from './forms/CreateApiKeySheet'
import { KEY_EDITOR } from './forms/keyForm'
import { type KeyQuestion, KeyQuestionDialog } from './KeyQuestionDialog'
import { KeySheets, type OpenKeySheet } from './KeySheets'
import { KeySummary } from './KeySummary'
import { KeyList } from './list/KeyList'
import type { KeyActions } from './list/keyActions'
import { useKeyList } from './list/useKeyList'
import { type KeyOperations, useKeyOperations } from './list/useKeyOperations'
import { useSecretCopy } from './list/useSecretCopy'
import { NewSecretsSheet } from './sheets/NewSecretsSheet'
import { type NewSecrets, useNewSecrets } from './sheets/useNewSecrets'
import { useCopyDesk } from './useCopyDesk'
import { useModelShelf } from './useModelShelf'

/** Keys with which other programs use the same balance. */
export function ApiKeysPage() {
  const { t } = useI18n()
  const { user } = useSession()
  const { path, query } = useHashRoute()
  const { resource, keys, shown } = useKeyList()
  // null means that the keys are not known yet, an empty array that there are none. The two must
  // stay apart: the first keeps the create buttons disabled, the second shows the invitation to
  // make a first key.
  const hasKeys = keys !== null && keys.length > 0
  // Hundreds of buttons, which may be drawn in pieces: the page is there first, and answers meanwhile.
  const isListDue = useDeferredValue(hasKeys, false)
  const shelf = useModelShelf()
  const desk = useCopyDesk()
  // Kept beyond the life of this component, so a creation left midway is open again when the user
  // returns.
  const [isCreating, setIsCreating] = useKept('creating', false)
  // One value for all sheets over existing keys, so opening one replaces whichever was open
  // before.
  const [opened, open] = useState<OpenKeySheet | null>(null)
  const [question, ask] = useState<KeyQuestion | null>(null)
  // Brings back the edit sheet for a key with unfinished changes, matching it by id in the loaded
  // list. The updater form looks at the sheet open at that moment, not at the one from the last
  // drawing.
  useUnfinished(
    KEY_EDITOR,
    keys ?? undefined,
    ({ id }) => id,
    // Whoever has just opened something else wants that.
    key => key && open(now => now ?? { sheet: 'edit', key }),
    !resource.stale,
  )
  const newSecrets = useNewSecrets()
  const operations = useKeyOperations({
    shown,
    // Takes the question away, which closes its dialog.
    onSettled: () => ask(null),
    // showSecrets is declared further down. That works because this callback runs after the
    // component function has finished; calling it during the hook itself would throw.
    onRotated: key => showSecrets({ cameFrom: 'rotation', items: [key] }),
    onOutdated: resource.refresh,
  })
  const copySecret = useSecretCopy(desk, key => open({ sheet: 'reveal', key }))
  // The setters open and ask keep their identity between drawings, which the memo inside
  // useKeyActions relies on.
  const actions = useKeyActions(open, ask, { copySecret, enable: operations.enable })

  // Both ways to a new secret pass through here, so the desk is cleared before the secrets are
  // shown, whether they come from creation or rotation.
  const showSecrets = (made: NewSecrets) => {
    // A new key is what the clipboard holds next.
    desk.forget()
    newSecrets.show(made)
  }

  const userId = user?.id
  // Runs on the first drawing and again when the user id changes, so the spotlight is dismissed
  // for the new user too.
  useEffect(() => dismissFeatureSpotlight('apikeys-redesign', userId), [userId])

  // Shared by the header and the empty state. The label is a text key, translated here.
  const create = (label: string) => (
    <Button small variant="primary" disabled={keys === null} onClick={() => setIsCreating(true)}>
      <Plus size={16} className="qc-icon" />
      {t(label)}
    </Button>
  )
  return (
    <Screen
      width="wide"
      keep="page"
      header={
        <PageHeader
          title={t('API Key')}
          back={backTargetFor(path, query) ?? '/me'}
          actions={create('创建')}
        />
      }
    >
      <div className="qc-keytop">
        {resource.status === 'loading' && <Skeleton height={122} narrowHeight={110} radius={16} />}
        {hasKeys && <KeySummary keys={keys} onDisableAll={() => ask({ about: 'disableAll' })} />}
        <EndpointCard shelf={shelf} desk={desk} onShowModels={() => open({ sheet: 'models' })} />
      </div>
      <CacheStatus state={resource} onRetry={resource.refresh} />
      {(resource.status === 'loading' || (hasKeys && !isListDue)) && (
        <div className="qc-keywait" role="status" aria-label={t('加载中')}>
          <Skeleton height={220} radius={16} />
          <Skeleton height={220} radius={16} />
        </div>
      )}
      {resource.status === 'error' && <ErrorState error={resource.error} onRetry={resource.reload} />}
      {keys?.length === 0 && (
        <StateBlock
          title={t('还没有 API Key')}
          hint={t('创建一把 Key，就能在第三方软件里用同一份余额调用模型')}
          action={create('创建第一把 Key')}
        />
      )}
      {hasKeys && isListDue && (
        <KeyList
          keys={keys}
          groupsVisible={shelf.groupList !== null}
          findModel={shelf.findModel}
          acting={operations.busy}
          actions={actions}
          onCopyMany={keys => open({ sheet: 'copy', keys })}
          onDisableMany={keys => ask({ about: 'disableMany', keys })}
          onRemoveMany={keys => ask({ about: 'removeMany', keys })}
        />
      )}

      <CreateApiKeySheet
        open={isCreating}
        onClose={() => setIsCreating(false)}
        shelf={shelf}
        shown={shown}
        onCreated={items => {
          // An empty result leaves the creation sheet open, since there is no secret to show.
          if (items.length === 0) return
          setIsCreating(false)
          showSecrets({ cameFrom: 'creation', items })
        }}
      />
      <KeySheets
        opened={opened}
        onClose={() => open(null)}
        shown={shown}
        shelf={shelf}
        desk={desk}
        onRotate={key => ask({ about: 'rotate', key })}
      />
      <KeyQuestionDialog question={question} operations={operations} onCancel={() => ask(null)} />
      <NewSecretsSheet desk={newSecrets} />
    </Screen>
  )
}

/** The same object until the window's width changes what is offered, so that no row is drawn for nothing. */
function useKeyActions(
  open: (sheet: OpenKeySheet) => void,
  ask: (question: KeyQuestion) => void,
  doing: Pick<KeyActions, 'copySecret'> & Pick<KeyOperations, 'enable'>,
): KeyActions {
  // The caller passes a new object at each drawing. Reading it through this holder keeps it out of
  // the memo's dependencies, which would otherwise change each time and redraw the rows.
  const latest = useLatest(doing)
  // Only a computer has the desktop tool.
  const canImport = useWideLayout() && !isNativeApp()
  // Rebuilt when canImport changes, for instance when the window crosses the wide layout's limit.
  // importToTool is then undefined or a function, and that is how the rows learn whether to offer
  // it.
  return useMemo(
    () => ({
      reveal: key => open({ sheet: 'reveal', key }),
      // Looked up at the press, not when the object was built, so the newest function runs.
      copySecret: key => latest.current.copySecret(key),
      importToTool: canImport ? key => open({ sheet: 'import', key }) : undefined,
      showDetail: key => open({ sheet: 'detail', key }),
      edit: key => open({ sheet: 'edit', key }),
      // Rotating, disabling and removing go through a question first; enabling below runs without
      // one.
      rotate: key => ask({ about: 'rotate', key }),
      disable: key => ask({ about: 'disable', key }),
      enable: key => latest.current.enable(key),
      remove: key => ask({ about: 'remove', key }),
    }),
    [open, ask, latest, canImport],
  )
}
