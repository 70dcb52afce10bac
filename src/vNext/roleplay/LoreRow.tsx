import type { LoreEntry } from '../core/api/types'
import { useI18n } from '../core/i18n/LanguageProvider'
import { Button, Chip, classes } from '../shell/kit/ui'
import './loreRow.css'
import { LORE_MODE_TEXTS } from './own/loreModes'

interface LoreRowProps {
  readonly entry: LoreEntry
  readonly onEdit: () => void
  readonly onRemove: () => void
}

/** An entry of a world book, for whoever may change it. */
export function LoreRow({ entry, onEdit, onRemove }: LoreRowProps) {
  const { t } = useI18n()
  const { name, mode, enabled, keywords, content } = entry
  return (
    <article className={classes('qc-lore', !enabled && 'is-off')}>
      <header>
        <b>{name}</b>
        <Chip tone="neutral">{t(LORE_MODE_TEXTS[mode]?.chip ?? mode)}</Chip>
        {!enabled && <Chip tone="warn">{t('已停用')}</Chip>}
      </header>
      {mode !== 'constant' && keywords.length > 0 && <small>{keywords.join(t('、'))}</small>}
      <p>{content}</p>
      <div className="qc-lore-acts">
        <Button variant="text" small onClick={onEdit}>
          {t('编辑')}
        </Button>
        <Button variant="text-danger" small onClick={onRemove}>
          {t('删除')}
        </Button>
      </div>
    </article>
  )
}
