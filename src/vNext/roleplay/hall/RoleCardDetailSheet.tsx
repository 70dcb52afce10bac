import { ChevronLeft, Heart } from 'lucide-react'
import { useRef, useState } from 'react'
import type { RoleCard, RoleCardDetail, RoleplayStatus } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { formatGroupedNumber } from '../../shell/kit/format'
import {
  BusyButton,
  Button,
  Checkbox,
  Chip,
  ErrorState,
  IconButton,
  Skeleton,
  StaleDataNotice,
  useModalFocusTrap,
} from '../../shell/kit/ui'
import { overlayPress } from '../../shell/kit/ui/modal/overlayPress'
import { Surface } from '../../shell/kit/ui/modal/Surface'
import { useSurfacePlace } from '../../shell/kit/ui/modal/useSurfacePlace'
import { useRoleplayMedia } from '../roleplayMedia'
import { fillRoleplayNames } from '../roleplayNames'
import { ScriptBookCover } from '../tavern/ScriptCover'
import { CharacterInitial } from './CharacterInitial'
import './cardDetail.css'
import { renderRoleplayEmphasis } from './emphasis'
import { GreetingVoice } from './GreetingVoice'
import type { Guard } from './useGuardedAction'
import { useStartRoleplay } from './useStartRoleplay'

const MAX_TAGS = 6

interface RoleCardDetailSheetProps {
  readonly card: RoleCard
  readonly gate: RoleplayStatus
  readonly onClose: () => void
  readonly onStartGuard: Guard
  /** Given while the user has not confirmed being an adult: a newcomer may do so right here. */
  readonly onAttested?: (() => void) | undefined
  readonly onToggleFavorite?: (card: RoleCard) => void
}

/** All about a card, over the hall, and the way into its story. */
export function RoleCardDetailSheet({
  card,
  gate,
  onClose,
  onStartGuard,
  onAttested,
  onToggleFavorite,
}: RoleCardDetailSheetProps) {
  const { t } = useI18n()
  const api = useApi()
  const panel = useRef<HTMLElement>(null)
  const { marker, host, stack } = useSurfacePlace(true, true, '.qc-screen')
  const detail = useAsyncResource(() => api.roleplay.detail(card.id), [api, card.id], {
    keepDataOnError: true,
  })
  useModalFocusTrap(true, panel, onClose, host !== undefined)
  const shown: RoleCard & Partial<RoleCardDetail> = {
    ...(detail.data ?? card),
    ...socialOf(card, detail.data),
  }
  const fill = (text: string | null | undefined) => fillRoleplayNames(text, card.name, t('你'))

  return (
    <Surface marker={marker} host={host} mounted>
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape and the back button do the same */}
      <div className="qc-sheet-overlay" style={stack} onClick={overlayPress(onClose)} />
      <section
        ref={panel}
        className="rp-detail"
        style={stack}
        role="dialog"
        aria-modal="true"
        aria-label={card.name}
        tabIndex={-1}
      >
        <div className="rp-detail-hero">
          <HeroPicture card={card} />
        </div>
        <div className="rp-detail-scroll">
          <div className="rp-detail-panel">
            {detail.status === 'error' && detail.data === undefined && (
              <ErrorState error={detail.error} onRetry={detail.reload} />
            )}
            <StaleDataNotice state={detail} />
            <header>
              <h2>{shown.name}</h2>
              {shown.intro && <p>{fill(shown.intro)}</p>}
              <Facts card={shown} />
              <GreetingVoice card={card} voiceId={shown.voiceId} />
            </header>
            {detail.status === 'loading' && !detail.data && <ExpectedLines />}
            <Passage title={t('人设')} text={fill(shown.descriptionPreview)} />
            <Passage title={t('开场白')} text={fill(shown.firstMes)} />
            <p className="rp-legal">{t('内容由 AI 生成，均为虚构')}</p>
            <footer className="rp-detail-foot">
              {onToggleFavorite && (
                <Button aria-pressed={shown.favorited} onClick={() => onToggleFavorite(shown)}>
                  <Heart size={17} className="qc-icon" />
                  {t(shown.favorited ? '已收藏' : '收藏')}
                </Button>
              )}
              <StartButton card={card} guard={onStartGuard} onAttested={onAttested} />
              {gate.tts.available && <small>{t('对话中可点播角色语音')}</small>}
            </footer>
          </div>
        </div>
        <IconButton className="rp-detail-back" label={t('返回')} onClick={onClose}>
          <ChevronLeft size={22} className="qc-icon" />
        </IconButton>
      </section>
    </Surface>
  )
}

/** The hall knows what was tapped a moment ago; a list may come without the counts. */
function socialOf(card: Partial<RoleCard>, detail: Partial<RoleCard> | undefined) {
  return {
    playerCount: card.playerCount ?? detail?.playerCount ?? 0,
    favoriteCount: card.favoriteCount ?? detail?.favoriteCount ?? 0,
    favorited: card.favorited ?? detail?.favorited ?? false,
  }
}

function HeroPicture({ card }: { readonly card: RoleCard }) {
  const { id, type, avatarUrl, portraitUrl } = card
  const { src, failed } = useRoleplayMedia(id, portraitUrl ? 'portrait' : 'avatar', portraitUrl || avatarUrl)
  if (src) return <img src={src} alt="" />
  if (!failed) return null
  return type === 'script' ? <ScriptBookCover card={card} hero /> : <CharacterInitial card={card} />
}

function Facts({ card }: { readonly card: RoleCard }) {
  const { t } = useI18n()
  const { tags, playerCount, favoriteCount } = card
  const count = (n: number) => ({ n: formatGroupedNumber(n) })
  if (tags.length === 0 && playerCount <= 0 && favoriteCount <= 0) return null
  return (
    <div className="rp-facts">
      {[...new Set(tags)].slice(0, MAX_TAGS).map(tag => (
        <Chip key={tag} tone="neutral">
          {tag}
        </Chip>
      ))}
      {playerCount > 0 && <span>{t('{n} 人玩过', count(playerCount))}</span>}
      {favoriteCount > 0 && <span>{t('{n} 人收藏', count(favoriteCount))}</span>}
    </div>
  )
}

/** Where the texts will stand: nothing moves when they come. */
function ExpectedLines() {
  return (
    <div className="rp-detail-lines">
      <Skeleton width="28%" />
      <Skeleton />
      <Skeleton width="82%" />
    </div>
  )
}

function Passage({ title, text }: { readonly title: string; readonly text: string }) {
  if (!text) return null
  return (
    <section>
      <h3>{title}</h3>
      <p className="rp-prose">{renderRoleplayEmphasis(text)}</p>
    </section>
  )
}

interface StartButtonProps {
  readonly card: RoleCard
  readonly guard: Guard
  readonly onAttested: (() => void) | undefined
}

function StartButton({ card, guard, onAttested }: StartButtonProps) {
  const { t } = useI18n()
  const api = useApi()
  const { start, startingId } = useStartRoleplay()
  const [isAdult, setIsAdult] = useState(false)
  const attest = useAction({
    send: () => api.roleplay.attest(),
    onDone: () => {
      onAttested?.()
      start(card)
    },
    isRepeatable: true,
  })
  return (
    <>
      {onAttested && (
        <Checkbox checked={isAdult} onChange={setIsAdult} disabled={attest.busy}>
          {t('我已满 18 周岁，并知悉以上内容由 AI 生成')}
        </Checkbox>
      )}
      <BusyButton
        variant="primary"
        busy={attest.busy || startingId !== null}
        busyText={t('创建中…')}
        onClick={() => (onAttested && isAdult ? attest.run() : guard(() => start(card)))}
      >
        {t(card.type === 'script' ? '开始冒险' : '开始对话')}
      </BusyButton>
    </>
  )
}
