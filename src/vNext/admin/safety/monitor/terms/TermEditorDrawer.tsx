import type { BlocklistCategory } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { BusyButton, Button, ConfirmDialog, noop, SideDrawer } from '../../../../shell/kit/ui'
import { DiscardQuestion, useDiscardQuestion } from '../../../../shell/kit/ui/modal/DiscardQuestion'
import { BlocklistTermEditor } from './BlocklistTermEditor'
import { useTermEditor } from './useTermEditor'
import { listOf, type TermLists } from './useTermLists'

/** Every opening has an editor of its own. */
export function TermEditorDrawer({ terms }: { readonly terms: TermLists }) {
  const list = listOf(terms.lists, terms.opened)
  return list && <OpenEditor key={terms.opened.opening} list={list} terms={terms} />
}

interface OpenEditorProps {
  readonly list: BlocklistCategory
  readonly terms: TermLists
}

function OpenEditor({ list, terms }: OpenEditorProps) {
  const { t } = useI18n()
  const editor = useTermEditor(list, terms.take)
  const { isOpen } = terms.opened
  const close = () => {
    editor.giveUp()
    terms.close()
  }
  const discard = useDiscardQuestion(isOpen, editor.isDirty, close, editor.isBusy)
  const { category, action, customized, termCount, defaultTermCount } = list
  const tier = t(action === 'block' ? '硬拦档' : '观察档')
  return (
    <>
      <SideDrawer
        open={isOpen}
        // What is on its way may be refused, and is then to be corrected here.
        onClose={editor.isBusy ? noop : discard.requestClose}
        title={t('词条编辑 · {category}（{tier}）', { category: t(category), tier })}
        footer={
          <div className="qc-terms-foot">
            <Button
              small
              variant="ghost"
              disabled={!customized || editor.isBusy}
              title={customized ? undefined : t('该分类未自定义过，本来就是内置默认')}
              onClick={editor.askReset}
            >
              {t('恢复默认')}
            </Button>
            <BusyButton
              small
              variant="primary"
              busy={editor.isBusy}
              disabled={!editor.canSave}
              onClick={editor.save}
            >
              {t('保存词条')}
            </BusyButton>
          </div>
        }
      >
        <BlocklistTermEditor list={list} editor={editor} />
      </SideDrawer>
      <DiscardQuestion {...discard} />
      <ConfirmDialog
        open={editor.isAskingReset}
        title={t('恢复内置默认词条？')}
        message={t('「{category}」当前的 {n} 条自定义词条将被丢弃，恢复为内置默认 {m} 条；立即生效。', {
          category: t(category),
          n: termCount,
          m: defaultTermCount,
        })}
        confirmText="恢复默认"
        danger
        pending={editor.isBusy}
        onConfirm={editor.reset}
        onCancel={editor.cancelReset}
      />
    </>
  )
}
