import type { BlocklistCategory } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Button, Chip, FieldError, isComposing, TextInput } from '../../../../shell/kit/ui'
import { TermChips } from './TermChips'
import './termEditor.css'
import type { TermEditor } from './useTermEditor'

interface BlocklistTermEditorProps {
  readonly list: BlocklistCategory
  readonly editor: TermEditor
}

export function BlocklistTermEditor({ list, editor }: BlocklistTermEditorProps) {
  const { t } = useI18n()
  const { entries, isBusy } = editor
  return (
    <div className="qc-terms-editor">
      <p className="qc-terms-about">
        {t(
          list.action === 'block'
            ? '硬拦档：命中即拒绝请求（受总开关/分类硬拦控制），保存立即生效。'
            : '观察档：命中照常放行，只在底账标黄供人工盯，保存立即生效。',
        )}
        <br />
        {t('组合词条（A + B）＝所有词都出现才算命中；纯英文词条按整词匹配。')}
      </p>
      <div className="qc-terms-now">
        {t('当前 {n} 条 · 内置默认 {m} 条', { n: entries.length, m: list.defaultTermCount })}
        {list.customized && <Chip tone="warn">{t('已自定义')}</Chip>}
        {editor.isChanged && <Chip tone="neutral">{t('有未保存的修改')}</Chip>}
      </div>
      <div className="qc-admin-add">
        <TextInput
          ref={editor.input}
          small
          aria-label={t('新增词条')}
          placeholder={t('输入词条后回车添加；组合条件用 + 连接（如：儿童+裸）')}
          enterKeyHint="done"
          value={editor.text}
          disabled={isBusy}
          onChange={editor.type}
          onKeyDown={event => {
            if (event.key !== 'Enter' || isComposing(event)) return
            event.preventDefault()
            editor.add()
          }}
        />
        <Button small disabled={isBusy} onClick={editor.add}>
          {t('添加')}
        </Button>
      </div>
      {editor.error && <FieldError>{editor.error}</FieldError>}
      {entries.length === 0 ? (
        <p className="qc-terms-none">
          {t('词条已清空：保存后该分类不再命中任何内容（档位与开关仍在，随时可加回或恢复默认）。')}
        </p>
      ) : (
        // Locks the buttons of up to two thousand terms without drawing one of them again.
        <fieldset disabled={isBusy}>
          <TermChips entries={entries} onRemove={editor.remove} />
        </fieldset>
      )}
    </div>
  )
}
