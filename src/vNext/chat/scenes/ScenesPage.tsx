import { Pencil, Plus, Trash2 } from 'lucide-react'
import { useDeferredValue, useMemo, useState } from 'react'
import type { Preset, PresetKind, PresetList } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { API_ERROR_CODES, isApiError } from '../../core/errors'
import { setScenePick } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { doneIfGone } from '../../shell/kit/data/doneIfGone'
import { useAction } from '../../shell/kit/data/useAction'
import { type CachedResourceState, useCachedResource } from '../../shell/kit/data/useCachedResource'
import { useKept } from '../../shell/kit/data/useKept'
import { navigateTo } from '../../shell/kit/routing/route'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import {
  Button,
  CacheStatus,
  ConfirmDialog,
  ErrorState,
  IconButton,
  PageHeader,
  Rows,
  Screen,
  SegmentedControl,
  Skeleton,
  StateBlock,
  useToast,
} from '../../shell/kit/ui'
import { RowLots } from '../../shell/kit/ui/table/RowLots'
import { PresetCards } from './PresetCards'
import { PresetEditor } from './PresetEditor'
import './scenes.css'

const USER_PRESETS_MAX = 50
const ROW_HEIGHT = 63
const NO_PRESETS: readonly Preset[] = []
const wordsOf = ({ name }: Preset) => name

/** What differs between the two tabs; all are text keys. */
const KIND_TEXTS = {
  scene: {
    tab: '场景',
    lead: '选一个场景开始新对话，栖川会按这个场景的方式回答',
    empty: '还没有自建场景。写一段「你希望栖川怎么回答」的说明，就是一个场景。',
  },
  command: {
    tab: '指令',
    lead: '指令是常用的一句话，点一下就写进输入框',
    empty: '还没有自建指令。把常说的一句话存下来，下次点一下就好。',
  },
} as const satisfies Record<PresetKind, object>

type Presets = CachedResourceState<PresetList | null>

/** Scenes start a chat in their own way, commands write a saved text into the composer. */
export function ScenesPage() {
  const api = useApi()
  const { t } = useI18n()
  const { query } = useHashRoute()
  const [kind, setKind] = useKept<PresetKind>('kind', () =>
    query.get('tab') === 'command' ? 'command' : 'scene',
  )
  const presets: Presets = useCachedResource('presets', () => api.presets.list().catch(nullWhereMissing), [
    api,
  ])
  return (
    <Screen
      width="narrow"
      keep="page"
      header={
        <PageHeader
          title={t('场景与指令')}
          back="/chat"
          actions={presets.refreshing && <CacheStatus state={presets} />}
        />
      }
    >
      <SegmentedControl
        block
        kind="tabs"
        label={t('场景与指令')}
        options={[
          { value: 'scene', label: t(KIND_TEXTS.scene.tab) },
          { value: 'command', label: t(KIND_TEXTS.command.tab) },
        ]}
        value={kind}
        onChange={setKind}
      />
      <p className="qc-hint">{t(KIND_TEXTS[kind].lead)}</p>
      {presets.refreshError && <CacheStatus state={presets} onRetry={presets.refresh} />}
      {presets.status === 'loading' && <Skeleton height={220} />}
      {presets.status === 'error' && <ErrorState error={presets.error} onRetry={presets.reload} />}
      {presets.status === 'ready' &&
        (presets.data ? (
          <PresetLists kind={kind} presets={presets} list={presets.data} />
        ) : (
          <StateBlock title={t('当前版本还没有场景与指令')} hint={t('更新 App 后再来')} />
        ))}
    </Screen>
  )
}

/** A backend may know no presets at all. */
function nullWhereMissing(error: unknown): null {
  if (isApiError(error) && error.code === API_ERROR_CODES.NOT_FOUND) return null
  throw error
}

interface PresetListsProps {
  readonly kind: PresetKind
  readonly presets: Presets
  readonly list: PresetList
}

function PresetLists({ kind, presets, list }: PresetListsProps) {
  const { t } = useI18n()
  const pick = usePickPreset()
  const [editor, setEditor] = useState<{ open: boolean; preset: Preset | null }>({
    open: false,
    preset: null,
  })
  const [doomed, setDoomed] = useState<Preset | null>(null)
  const own = list.items.filter(preset => !preset.official)
  const [official, ownOfKind] = useMemo(() => {
    const ofKind = list.items.filter(preset => preset.kind === kind)
    return [ofKind.filter(preset => preset.official), ofKind.filter(preset => !preset.official)]
  }, [list, kind])
  // There may be thousands: the page is there first.
  const drawnOwn = useDeferredValue(ownOfKind, NO_PRESETS)
  const max = list.userMax ?? USER_PRESETS_MAX

  const keep = (saved: Preset) => {
    presets.mutate(current => ({
      userMax: current?.userMax ?? max,
      items: [...(current?.items ?? []).filter(({ id }) => id !== saved.id), saved],
    }))
    setEditor(now => ({ ...now, open: false }))
    presets.refresh()
  }

  return (
    <>
      {official.length > 0 && (
        <section className="qc-presets" aria-label={t('官方')}>
          <h2>{t('官方')}</h2>
          <PresetCards presets={official} onPick={pick} />
        </section>
      )}
      <section className="qc-presets">
        <header>
          <h2>{t('我的 {n}/{max}', { n: own.length, max })}</h2>
          <Button small disabled={own.length >= max} onClick={() => setEditor({ open: true, preset: null })}>
            <Plus size={15} className="qc-icon" />
            {t('新建')}
          </Button>
        </header>
        {ownOfKind.length === 0 && <p className="qc-presets-empty">{t(KIND_TEXTS[kind].empty)}</p>}
        {ownOfKind.length > 0 && (
          <Rows>
            <RowLots
              rows={drawnOwn}
              guessedRowHeight={ROW_HEIGHT}
              wordsOf={wordsOf}
              draw={lot =>
                lot.map(preset => (
                  <div key={preset.id} className="qc-preset-row">
                    <button type="button" onClick={() => pick(preset)}>
                      <b className="qc-ellipsis">{preset.name}</b>
                      <small className="qc-ellipsis">{preset.intro || preset.body}</small>
                    </button>
                    <IconButton label={t('编辑')} onClick={() => setEditor({ open: true, preset })}>
                      <Pencil size={17} className="qc-icon" />
                    </IconButton>
                    <IconButton label={t('删除')} onClick={() => setDoomed(preset)}>
                      <Trash2 size={17} className="qc-icon" />
                    </IconButton>
                  </div>
                ))
              }
            />
          </Rows>
        )}
      </section>
      <PresetEditor
        {...editor}
        kind={editor.preset?.kind ?? kind}
        onClose={() => setEditor(now => ({ ...now, open: false }))}
        onSaved={keep}
      />
      <RemovePreset
        preset={own.find(({ id }) => id === doomed?.id) ?? null}
        presets={presets}
        onClose={() => setDoomed(null)}
      />
    </>
  )
}

/** Leaves the preset for the chat page, which uses it. */
function usePickPreset() {
  const userId = useSession().user?.id
  return ({ id, kind }: Preset) => {
    if (!userId) return
    setScenePick(userId, { presetId: id, kind })
    navigateTo('/chat')
  }
}

interface RemovePresetProps {
  readonly preset: Preset | null
  readonly presets: Presets
  readonly onClose: () => void
}

function RemovePreset({ preset, presets, onClose }: RemovePresetProps) {
  const api = useApi()
  const { t } = useI18n()
  const toast = useToast()
  const remove = useAction({
    send: ({ id }: Preset) => api.presets.remove(id).catch(doneIfGone),
    onDone: (_, removed) => {
      presets.mutate(
        current => current && { ...current, items: current.items.filter(({ id }) => id !== removed.id) },
      )
      toast(t('已删除'))
      onClose()
      presets.refresh()
    },
    isRepeatable: true,
  })
  return (
    <ConfirmDialog
      open={preset !== null}
      title={t('删除这条？')}
      message={t('「{name}」删除后不能恢复', { name: preset?.name ?? '' })}
      confirmText="删除"
      danger
      pending={remove.busy}
      onConfirm={() => preset && remove.run(preset)}
      onCancel={onClose}
    />
  )
}
