import type { CSSProperties } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { AvatarChoice } from '../theme/appearancePrefs'
import './avatar.css'
import { classes } from './classes'
import { AppGlyph, AppLogo } from './marks'

const LETTER_PRESETS: readonly string[] = ['gold', 'night', 'paper']

interface AvatarProps {
  readonly avatar: AvatarChoice
  readonly size?: number
  /** The name whose first letter stands for the user. */
  readonly fallback?: string | null | undefined
  readonly ai?: boolean
}

export function Avatar({ avatar, size = 32, fallback, ai = false }: AvatarProps) {
  const { t } = useI18n()
  const { kind, value } = avatar
  const frame = (look: string | false, fontSize?: number) => ({
    className: classes('qc-avatar', look),
    style: { '--size': `${size}px`, fontSize } as CSSProperties,
    'aria-hidden': true,
  })

  if (kind === 'image' && value) {
    return (
      <span {...frame(false)}>
        <img src={value} alt="" />
      </span>
    )
  }
  if (kind === 'emoji' && value) {
    // Some type their name there: its letters share the place of one emoji.
    const letters = value.match(/[\p{L}\p{N}]/gu)?.length ?? 0
    return <span {...frame('is-emoji', Math.min(0.58, 0.84 / letters) * size)}>{value}</span>
  }
  if (ai && value === 'night') {
    return (
      <span {...frame('is-night')}>
        <AppGlyph size={Math.round(0.72 * size)} dot="gold" />
      </span>
    )
  }
  if (ai) {
    return (
      <span {...frame('is-logo')}>
        <AppLogo size={size} />
      </span>
    )
  }
  const [letter = t('栖')] = fallback ?? ''
  return (
    <span
      {...frame(
        `is-${LETTER_PRESETS.includes(value) ? value : 'slate'}`,
        Math.max(11, Math.round(0.44 * size)),
      )}
    >
      {letter}
    </span>
  )
}
