import { Plus } from 'lucide-react'
import { useState } from 'react'
import type { AdminRoleCard, LoreEntry } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { LoreRow } from '../../../../roleplay/LoreRow'
import { doneIfGone } from '../../../../shell/kit/data/doneIfGone'
import { useUnfinished } from '../../../../shell/kit/data/drafts'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import {
  Button,
  ConfirmDialog,
  Dialog,
  Loaded,
  Skeleton,
  StateBlock,
  useToast,
} from '../../../../shell/kit/ui'
import { LoreEntryForm, loreEditor } from './LoreEntryForm'
import './loreDialog.css'

interface RoleplayLoreDialogProps {
  readonly card: AdminRoleCard
  readonly onClose: () => void
}

/** The world book of a card. Open while it is mounted. */
export function RoleplayLoreDialog({ card, onClose }: RoleplayLoreDialogProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const read = useAsyncResource(() => admin.roleplayLore(card.id), [admin, card.id], {
    keepDataOnError: true,
  })
  /** `entry` is null for a new one. */
  const [editing, setEditing] = useState<{ readonly entry: LoreEntry | null } | null>(null)
  useUnfinished(
    loreEditor(card.id),
    read.data,
    ({ id }) => id,
    // Whoever has just opened another entry wants that one.
    entry => setEditing(now => now ?? { entry }),
    true,
  )
  const [unwanted, setUnwanted] = useState<LoreEntry | null>(null)
  const remove = useAction({
    send: ({ id }: LoreEntry) => admin.deleteRoleplayLore(card.id, id).catch(doneIfGone),
    onDone: () => {
      setUnwanted(null)
      toast(t('已删除'))
      read.reload()
    },
    onFail: () => {
      setUnwanted(null)
      return false
    },
  })

  return (
    <Dialog
      open
      onClose={onClose}
      title={t('世界书 · {name}', { name: card.name })}
      className="is-editor"
      footer={
        <Button variant="primary" small onClick={() => setEditing({ entry: null })}>
          <Plus size={16} className="qc-icon" />
          {t('添加条目')}
        </Button>
      }
    >
      <p className="qc-hint">
        {t(
          '三档进场：常驻=每轮都带；关键词=聊到触发词才带（省 token）；在场=剧本状态板「在场角色」有该名字才带（单字名不误触）。每卡至多 50 条。',
        )}
      </p>
      <Loaded state={read} skeleton={<Skeleton height={120} />}>
        {entries =>
          entries.length > 0 ? (
            <div className="qc-rp-lore">
              {entries.map(entry => (
                <LoreRow
                  key={entry.id}
                  entry={entry}
                  onEdit={() => setEditing({ entry })}
                  onRemove={() => setUnwanted(entry)}
                />
              ))}
            </div>
          ) : (
            <StateBlock title={t('还没有世界书条目')} hint={t('点下面的「添加条目」写第一条设定')} />
          )
        }
      </Loaded>
      {editing && (
        <LoreEntryForm
          cardId={card.id}
          entry={editing.entry}
          onClose={() => setEditing(null)}
          onSaved={() => {
            setEditing(null)
            toast(t('已保存'))
            read.reload()
          }}
        />
      )}
      <ConfirmDialog
        open={unwanted !== null}
        title={t('删除这条设定？')}
        message={t('「{name}」删除后不可恢复。', { name: unwanted?.name ?? '' })}
        confirmText="删除"
        danger
        pending={remove.busy}
        onConfirm={() => unwanted && remove.run(unwanted)}
        onCancel={() => setUnwanted(null)}
      />
    </Dialog>
  )
}
