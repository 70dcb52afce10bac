import { memo } from 'react'
import type { RoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'
import { scriptCoverDesign } from '../tavern/coverDesign'
import { ScriptCoverArt } from '../tavern/ScriptCover'
import { FavoriteButton } from './FavoriteButton'
import { useComesNear } from './nearView'
import { scriptMetaLabels } from './shelfFilter'

/** From here on a title is too small on its cover to be read. */
const LONG_TITLE_CHARS = 12

interface ScriptCardProps {
  readonly script: RoleCard
  readonly onOpen: (cardId: string) => void
  readonly onFav?: (card: RoleCard) => void
}

/** A book on the shelf. Its name stands below where the cover does not say it in full. */
export const ScriptCoverCard = memo(function ScriptCoverCard({ script, onOpen, onFav }: ScriptCardProps) {
  const { t } = useI18n()
  const { id, name, official, portraitUrl } = script
  const { core } = scriptCoverDesign(script)
  const isNamed = Boolean(portraitUrl) || core !== name || [...core].length >= LONG_TITLE_CHARS
  const facts = [...(official ? [] : [t('玩家投稿')]), ...scriptMetaLabels(script, t)]
  return (
    <article className="shelf-book">
      <button type="button" onClick={() => onOpen(id)}>
        <Cover script={script} />
      </button>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard has the cover */}
      {isNamed && <p onClick={() => onOpen(id)}>{name}</p>}
      <footer>
        <span>{facts.join(' · ')}</span>
        {onFav && <FavoriteButton card={script} onFav={onFav} />}
      </footer>
    </article>
  )
})

export const ScriptRow = memo(function ScriptRow({ script, onOpen, onFav }: ScriptCardProps) {
  const { t } = useI18n()
  const { id, name, intro } = script
  const facts = scriptMetaLabels(script, t)
  return (
    <article className="shelf-row">
      <button type="button" onClick={() => onOpen(id)}>
        <Cover script={script} className="is-mini" />
        <span>
          <b>{name}</b>
          {intro && <p>{intro}</p>}
          {facts.length > 0 && <small>{facts.join(' · ')}</small>}
        </span>
      </button>
      {onFav && <FavoriteButton card={script} onFav={onFav} />}
    </article>
  )
})

interface CoverProps {
  readonly script: RoleCard
  readonly className?: string
}

/** Keeps its place until the reader is near. */
function Cover({ script, className }: CoverProps) {
  const [ref, isNear] = useComesNear()
  if (isNear) return <ScriptCoverArt script={script} {...(className && { className })} />
  return <span ref={ref} className={classes('qc-cover', className)} role="img" aria-label={script.name} />
}
