import { type AriaAttributes, type CSSProperties, memo } from 'react'
import type { RoleCard } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/kit/ui'
import { useRoleplayMedia } from '../roleplayMedia'
import './cover.css'
import './coverArt.css'
import { scriptCoverDesign } from './coverDesign'

const LONG_TITLE_CHARS = { vertical: 6, horizontal: 12 } as const

interface ScriptCoverArtProps {
  readonly script: Pick<RoleCard, 'id' | 'name' | 'tags' | 'portraitUrl'>
  readonly className?: string
}

/** The picture of a script, or the book that stands for it. */
export const ScriptCoverArt = memo(function ScriptCoverArt({ script, className }: ScriptCoverArtProps) {
  const { src, failed } = useRoleplayMedia(script.id, 'portrait', script.portraitUrl)
  const naming = { role: 'img', 'aria-label': script.name } as const
  if (failed) return <Book card={script} className={className} {...naming} />
  return (
    <span className={classes('qc-cover', className)} {...naming}>
      {src && <img src={src} alt="" />}
    </span>
  )
})

interface ScriptBookCoverProps {
  readonly card: Pick<RoleCard, 'name' | 'tags'>
  /** The large cover of the detail sheet. */
  readonly hero?: boolean | undefined
  readonly className?: string | undefined
}

/** Decoration: the script's name stands beside it. */
export const ScriptBookCover = memo(function ScriptBookCover(props: ScriptBookCoverProps) {
  return <Book {...props} aria-hidden />
})

function Book({
  card,
  hero,
  className,
  ...naming
}: ScriptBookCoverProps & AriaAttributes & { role?: 'img' }) {
  const { t } = useI18n()
  const design = scriptCoverDesign(card)
  const colours = {
    '--bg1': design.bg1,
    '--bg2': design.bg2,
    '--ink': design.ink,
    '--seal': design.sealBg,
    '--seal-ink': design.sealInk,
  } as CSSProperties
  // Where there is no room for one line, the kind of the work takes the second.
  const [genre, kind] = [design.tag, design.isFan ? '同人' : '文字冒险'].map(key =>
    t(key).replaceAll(' ', '\u00a0'),
  )
  const longFrom = LONG_TITLE_CHARS[design.vertical ? 'vertical' : 'horizontal']
  return (
    <span
      {...naming}
      className={classes('qc-cover', design.vertical && 'is-vertical', hero && 'is-hero', className)}
      style={colours}
      data-genre={design.world}
    >
      <b className={classes([...design.core].length >= longFrom && 'is-long')}>{design.core}</b>
      <small>{`${genre}\u00a0· ${kind}`}</small>
      <i>{design.seal}</i>
    </span>
  )
}
