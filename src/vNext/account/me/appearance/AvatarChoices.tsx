import type { ReactNode } from 'react'
import { cutText } from '../../../core/cutText'
import type { AvatarChoice } from '../../../shell/kit/theme/appearance'
import { classes } from '../../../shell/kit/ui'
import { useOptionKeys } from '../../../shell/kit/ui/useOptionKeys'
import { EmojiPicker } from './EmojiPicker'

const EMOJI = 'emoji'
const MAX_EMOJI_LENGTH = 8

interface AvatarChoicesProps {
  readonly label: string
  readonly presets: readonly { readonly id: string; readonly label: string }[]
  /** The tile that opens the picker, and what it shows while the avatar is no emoji. */
  readonly emoji: { readonly label: string; readonly otherwise: string }
  readonly draw: (avatar: AvatarChoice) => ReactNode
  readonly value: AvatarChoice
  readonly onChange: (avatar: AvatarChoice) => void
  readonly isPicking: boolean
  readonly onPicking: (isPicking: boolean) => void
  /** Further tiles behind the radio buttons. */
  readonly children?: ReactNode
}

export function AvatarChoices({
  label,
  presets,
  emoji,
  draw,
  value,
  onChange,
  isPicking,
  onPicking,
  children,
}: AvatarChoicesProps) {
  const tiles = [
    ...presets.map(({ id, label }) => ({
      value: id,
      label,
      isChosen: value.kind === 'preset' && value.value === id,
      avatar: { kind: 'preset', value: id } as const,
    })),
    {
      value: EMOJI,
      label: emoji.label,
      isChosen: value.kind === 'emoji',
      avatar: value.kind === 'emoji' ? value : ({ kind: 'emoji', value: emoji.otherwise } as const),
    },
  ]
  const choose = (id: string) => {
    onPicking(id === EMOJI && !isPicking)
    if (id !== EMOJI) onChange({ kind: 'preset', value: id })
  }
  const chosen = tiles.find(({ isChosen }) => isChosen)?.value ?? null
  const { group, onKeyDown, tabIndexOf } = useOptionKeys(tiles, isPicking ? EMOJI : chosen, choose)

  const pickEmoji = (text: string) => {
    const typed = text.trim()
    if (!typed) return
    onChange({ kind: 'emoji', value: cutText(typed, MAX_EMOJI_LENGTH) })
    onPicking(false)
    // The picker goes and would take the focus with it.
    group.current?.querySelector<HTMLElement>('button:last-of-type')?.focus()
  }

  return (
    <>
      <div className="qc-avatars">
        <div ref={group} role="radiogroup" aria-label={label} onKeyDown={onKeyDown}>
          {tiles.map(tile => (
            // biome-ignore lint/a11y/useSemanticElements: a radio input cannot hold a picture
            <button
              key={tile.value}
              type="button"
              role="radio"
              aria-checked={tile.isChosen}
              aria-label={tile.label}
              className={classes(tile.isChosen && 'is-selected')}
              tabIndex={tabIndexOf(tile)}
              onClick={() => choose(tile.value)}
            >
              {draw(tile.avatar)}
            </button>
          ))}
        </div>
        {children}
      </div>
      {isPicking && <EmojiPicker onPick={pickEmoji} />}
    </>
  )
}
