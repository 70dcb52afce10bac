import type { LoreEntry, OwnerRoleCard } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { doneIfGone } from '../../shell/kit/data/doneIfGone'
import { useUnfinished } from '../../shell/kit/data/drafts'
import { useAction } from '../../shell/kit/data/useAction'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { Banner, Button, ConfirmDialog, Loaded, Sheet, StateBlock, useToast } from '../../shell/kit/ui'
import { useSheetAbout } from '../../shell/kit/ui/modal/useSheetAbout'
import { HallSpinner } from '../hall/RoleplayPageFrame'
import { LoreRow } from '../LoreRow'
import { loreEditor } from './editors'
import { LoreEntryEditor } from './LoreEntryEditor'
import './worldBook.css'

interface WorldBookSheetProps {
  readonly open: boolean
  readonly card: OwnerRoleCard
  readonly onClose: () => void
  /** After every saved or removed entry: it can take a published card off the shelf. */
  readonly onChanged: () => void
}

export function WorldBookSheet({ open, card, onClose, onChanged }: WorldBookSheetProps) {
  const { t } = useI18n()
  const { roleplay } = useApi()
  const toast = useToast()
  const entries = useAsyncResource(() => roleplay.lore(card.id), [roleplay, card.id], {
    keepDataOnError: true,
  })
  const editor = useSheetAbout<{ readonly entry: LoreEntry | null }>()
  useUnfinished(
    loreEditor(card),
    entries.data,
    ({ id }) => id,
    entry => editor.show({ entry }),
    true,
  )
  const question = useSheetAbout<LoreEntry>()
  const remove = useAction({
    send: (entry: LoreEntry) => roleplay.deleteLore(card.id, entry.id).catch(doneIfGone),
    onDone: () => {
      question.close()
      changed('已删除')
    },
    onFail: () => {
      question.close()
      return false
    },
    isRepeatable: true,
  })
  const changed = (said: string) => {
    toast(t(said))
    entries.reload()
    onChanged()
  }

  return (
    <Sheet open={open} onClose={onClose} title={t('世界书 · {name}', { name: card.name })}>
      <div className="own-lore">
        <p className="qc-hint">
          {t(
            '世界设定、人物往事、道具背景……写成条目，AI 按需带入对话：常驻条目每轮都在；关键词条目在聊到触发词时进场；在场条目只在剧本状态板的「在场角色」里有这个名字时进场。',
          )}
        </p>
        {card.status === 'published' && (
          <Banner>{t('提示：这个剧本已上架，改动世界书会自动撤回广场，重新申请后再上架。')}</Banner>
        )}
        <Loaded state={entries} skeleton={<HallSpinner />}>
          {found => (
            <>
              {found.length === 0 && (
                <StateBlock title={t('还没有世界书条目')} hint={t('点下面的「添加条目」写第一条设定')} />
              )}
              {found.map(entry => (
                <LoreRow
                  key={entry.id}
                  entry={entry}
                  onEdit={() => editor.show({ entry })}
                  onRemove={() => question.show(entry)}
                />
              ))}
              <div className="qc-sheet-do">
                <Button variant="primary" onClick={() => editor.show({ entry: null })}>
                  {t('添加条目')}
                </Button>
              </div>
            </>
          )}
        </Loaded>
      </div>
      {editor.subject && (
        <LoreEntryEditor
          key={editor.visit}
          open={editor.isOpen}
          card={card}
          entry={editor.subject.entry}
          onClose={editor.close}
          onSaved={() => {
            editor.close()
            changed('已保存')
          }}
        />
      )}
      <ConfirmDialog
        danger
        open={question.isOpen}
        title={t('删除这条设定？')}
        message={t('「{name}」删除后不可恢复。', { name: question.subject?.name ?? '' })}
        confirmText="删除"
        pending={remove.busy}
        onConfirm={() => question.subject && remove.run(question.subject)}
        onCancel={question.close}
      />
    </Sheet>
  )
}
