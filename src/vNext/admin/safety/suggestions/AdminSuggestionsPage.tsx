/*
 * Runs the admin page for the pool of suggestions: add one by hand, have a batch generated, see
 * the list and retire active entries. The pool is loaded once and local changes are laid over it,
 * so a created or retired entry shows at once while a reload fetches the stored state. Retiring
 * goes through a dialog: the row's action only notes an id, and the request starts when the dialog
 * is confirmed. Rows that are not active offer no action.
 */
import { useState } from 'react'
import type { Suggestion } from '../../../core/api/types'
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
import { refusalOf } from '../../shared/refusal'
import { withRecord } from '../../shared/withRecord'
import { AutogenCard } from './AutogenCard'
import { SuggestionCreator } from './SuggestionCreator'
import { SUGGESTION_CARD_COLUMNS, SUGGESTION_COLUMNS } from './suggestionColumns'
import './suggestions.css'

/** The chips that give users something to begin with in an empty chat. */
export function AdminSuggestionsPage() {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const isNarrow = useNarrow()
  const pool = useAsyncResource(() => admin.suggestions(), [admin], { keepDataOnError: true })
  // The empty list only stands in until there is data; the text for an empty pool is inside
  // AdminLoaded, so it is not drawn from this default alone.
  const [suggestions = [], changePool] = useLocalChanges(pool.data)
  // Only the id is kept, and the entry is looked up on each render. The dialog therefore shows the
  // current record and closes by itself when a reload brings it back as retired or without it.
  const [unwantedId, setUnwantedId] = useState('')
  /** None once somebody else has retired it. */
  const unwanted = suggestions.find(({ id, status }) => id === unwantedId && status === 'active')

  // The dialog is closed on success only. After a failure the id stays, so the dialog remains open
  // for another try unless the reload shows that the entry is no longer active.
  const retire = useAction({
    send: ({ id }: Suggestion) => admin.retireSuggestion(id),
    // The answered record goes into the list first, so the row changes without waiting for the
    // reload that follows.
    onDone: retired => {
      toast(t('已下架，用户端不再下发这条'))
      setUnwantedId('')
      changePool(known => withRecord(known, retired))
      pool.reload()
    },
    // What the page shows may be out of date.
    onFail: () => void pool.reload(),
    isRepeatable: true,
  })

  // If the pool is refused, the creator and the generator are left out too, and AdminLoaded is
  // what remains to tell the user. Other load errors leave both cards in place.
  return (
    <AdminPage title={t('推荐语')}>
      {!refusalOf(pool) && (
        <>
          <SuggestionCreator
            onCreated={created => {
              // Sent again after a lost answer, it may be in the pool already.
              changePool(known => [created, ...known.filter(({ id }) => id !== created.id)])
              // The new entry was put first by hand; the reload then brings the pool as the server
              // has it.
              pool.reload()
            }}
          />
          <AutogenCard onGenerated={pool.reload} />
        </>
      )}
      <AdminLoaded state={pool} skeleton={<Skeleton height={220} radius={16} />}>
        {() =>
          suggestions.length === 0 ? (
            <StateBlock title={t('推荐语池是空的')} hint={t('在上方上架第一条，或点「立即生成一批」')} />
          ) : (
            <Card flush className="qc-admin-list" aria-label={t('推荐语池')}>
              <DataTable
                label={t(isNarrow ? '推荐语池（卡片）' : '推荐语池')}
                className="qc-suggestions"
                rows={suggestions}
                idOf={({ id }) => id}
                columns={SUGGESTION_COLUMNS}
                cardColumns={SUGGESTION_CARD_COLUMNS}
                rowHeight={58}
                actions={suggestion =>
                  suggestion.status === 'active'
                    ? [{ label: t('下架'), danger: true, onSelect: () => setUnwantedId(suggestion.id) }]
                    : []
                }
              />
              <p className="qc-admin-note">
                {t('用户端每次进入聊天空状态从生效池里挑 3 条（2 条文本 + 1 条媒体位，按使用习惯轮换）')}
              </p>
            </Card>
          )
        }
      </AdminLoaded>
      <ConfirmDialog
        open={unwanted !== undefined}
        title={t('下架这条推荐语？')}
        message={t(
          '「{text}」下架后用户端立即不再下发；管理台仍可回溯，但不能重新上架（需要时重新建一条）。',
          { text: unwanted?.text ?? '' },
        )}
        confirmText="下架"
        danger
        pending={retire.busy}
        onConfirm={() => unwanted && retire.run(unwanted)}
        onCancel={() => setUnwantedId('')}
      />
    </AdminPage>
  )
}
