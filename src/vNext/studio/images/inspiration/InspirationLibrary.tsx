import { ChevronDown, Lightbulb } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { classes, TabLine } from '../../../shell/kit/ui'
import { sizeToAspectRatio } from '../../works/ImageFrame'
import { INSPIRATION_GALLERY, type InspirationCategory, type InspirationItem } from './gallery'
import './inspiration.css'
import { inspirationPicture } from './pictures'

interface InspirationLibraryProps {
  readonly disabled: boolean
  readonly onPick: (item: InspirationItem) => void
}

const [FIRST_CATEGORY] = INSPIRATION_GALLERY

/** Ready descriptions with what comes of them, for users who don't know what to write. */
export function InspirationLibrary({ disabled, onPick }: InspirationLibraryProps) {
  const { t } = useI18n()
  const [isOpen, setIsOpen] = useState(false)
  const [chosenId, setChosenId] = useState<string>(FIRST_CATEGORY.id)
  const categories: readonly InspirationCategory[] = INSPIRATION_GALLERY
  const category = categories.find(({ id }) => id === chosenId) ?? FIRST_CATEGORY
  return (
    <section className="qc-insp" aria-label={t('灵感样品库')}>
      <button
        type="button"
        className={classes('qc-insp-head', isOpen && 'is-open')}
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Lightbulb size={20} className="qc-icon" />
        <b>{t('找灵感')}</b>
        <small>{t('不知道写什么？点一条直接用')}</small>
        <ChevronDown size={18} className="qc-icon" />
      </button>
      {isOpen && (
        <>
          <TabLine
            className="qc-insp-tabs"
            label={t('灵感分类')}
            options={categories.map(({ id, label }) => ({ value: id, label: t(label) }))}
            value={category.id}
            onChange={setChosenId}
          />
          {/* Drawn anew with each category, so that its list begins at the left. */}
          <ul key={category.id} className="qc-insp-list">
            {category.items.map((item: InspirationItem) => (
              <li key={item.id}>
                <button type="button" disabled={disabled} onClick={() => onPick(item)}>
                  <span className="qc-insp-pic">
                    <img
                      src={inspirationPicture(item.id)}
                      alt={t(item.title)}
                      loading="lazy"
                      style={{ aspectRatio: sizeToAspectRatio(item.size ?? '768x1024') }}
                    />
                    {item.editBase && <i>{t('改图')}</i>}
                  </span>
                  {t(item.title)}
                </button>
              </li>
            ))}
          </ul>
        </>
      )}
    </section>
  )
}
