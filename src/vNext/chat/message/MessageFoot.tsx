/*
 * Draws the line under a message with its facts and decides where its toolbar goes. A toolbar that
 * was asked for rests in the foot, and floats outside it when the foot is out of view; a mouse
 * over the message brings a passing one. Two hooks feed that choice, one listening to the pointer
 * on the surrounding element and one watching the foot itself. A streaming message gets neither
 * toolbar nor switch.
 */
import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import type { ChatItem } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAppearance } from '../../shell/kit/theme/appearance'
import { Chip } from '../../shell/kit/ui'
import { MessageToolbar, type ToolbarPlace } from './MessageToolbar'
import { useMessageActions } from './messageActions'
import type { MessageItemProps } from './messageProps'
import { answerMeta, hasAnswerMeta, questionMeta } from './messageRules'

/** What is known of a message, and what can be done with it. */
export function MessageFoot(props: MessageItemProps) {
  const { item, toolbarVisible, offersTools } = props
  const foot = useRef<HTMLDivElement>(null)
  // Tools that are merely offered rest in the foot; they never float, because the sight check
  // below looks at toolbarVisible alone.
  const isOpen = toolbarVisible || offersTools
  const isPointed = useIsPointed(foot, isOpen)
  const isOutOfSight = useIsOutOfSight(foot, toolbarVisible)
  // The first match wins, so floating beats resting and an open toolbar beats the passing one of
  // the mouse.
  const place: ToolbarPlace | null = isOutOfSight
    ? 'floating'
    : isOpen
      ? 'resting'
      : isPointed
        ? 'passing'
        : null
  const hasTools = item.status !== 'streaming'
  const tools = hasTools && place && <MessageToolbar item={item} place={place} />
  // A floating toolbar is drawn after the foot, not in it, so it does not count towards the
  // element being watched.
  return (
    <>
      <div ref={foot} className="qc-msg-foot">
        <MessageMeta {...props} />
        {hasTools && <ToolbarSwitch item={item} isOpen={isOpen} />}
        {!isOutOfSight && tools}
      </div>
      {isOutOfSight && tools}
    </>
  )
}

/** Whether the mouse is over the message; a press that hides its tools counts until the mouse comes back. */
function useIsPointed(foot: RefObject<HTMLElement | null>, isOpen: boolean): boolean {
  const [isPointed, setIsPointed] = useState(false)
  const [wasOpen, setWasOpen] = useState(isOpen)
  // Set while rendering, so React draws again before anything shows. Only the change from open to
  // closed clears the pointer; otherwise closing the tools would leave the passing toolbar under a
  // resting mouse.
  if (wasOpen !== isOpen) {
    setWasOpen(isOpen)
    if (wasOpen) setIsPointed(false)
  }
  useEffect(() => {
    // The listeners sit on the element around the foot, so whatever renders this component must
    // place it directly inside the message.
    const row = foot.current?.parentElement
    // Touch and pen raise this event too, and count as not pointing.
    const enter = ({ pointerType }: PointerEvent) => setIsPointed(pointerType === 'mouse')
    const leave = () => setIsPointed(false)
    row?.addEventListener('pointerenter', enter)
    row?.addEventListener('pointerleave', leave)
    return () => {
      row?.removeEventListener('pointerenter', enter)
      row?.removeEventListener('pointerleave', leave)
    }
  }, [foot])
  return isPointed
}

/** Whether the end of a message whose tools were asked for is elsewhere; if it is only just cut off, it comes. */
function useIsOutOfSight(foot: RefObject<HTMLElement | null>, isAsked: boolean): boolean {
  const [isOutOfSight, setIsOutOfSight] = useState(false)
  useEffect(() => {
    // Without the observer the toolbar stays in the foot.
    if (!isAsked || !foot.current || typeof IntersectionObserver === 'undefined') return
    // Reports when the foot goes from partly visible to wholly hidden or back; a sliver in view
    // still counts as seen.
    const sight = new IntersectionObserver(([entry]) => {
      setIsOutOfSight(entry?.isIntersecting === false)
    })
    sight.observe(foot.current)
    // Looks once, when the tools are asked for. A foot 60% in view is scrolled in fully; one at 0%
    // is left alone and the toolbar floats, so the reader is not carried away.
    const isFirst = new IntersectionObserver(([entry]) => {
      isFirst.disconnect()
      const isCut = entry?.isIntersecting && entry.intersectionRatio < 1
      if (isCut) entry.target.scrollIntoView({ block: 'nearest' })
    })
    isFirst.observe(foot.current)
    return () => {
      sight.disconnect()
      isFirst.disconnect()
      // The next request starts from the resting place until the observer reports.
      setIsOutOfSight(false)
    }
  }, [foot, isAsked])
  // The state is cleared after the drawing in which the request ends, so the request is checked
  // here as well.
  return isAsked && isOutOfSight
}

/** A tap on the message does the same; this is the way for keyboards and screen readers. */
function ToolbarSwitch({ item, isOpen }: { readonly item: ChatItem; readonly isOpen: boolean }) {
  const { t } = useI18n()
  const { toggleToolbar } = useMessageActions()
  // The expanded state also covers tools that are merely offered, not just those opened by this
  // switch.
  return (
    <button type="button" className="qc-msg-reach" aria-expanded={isOpen} onClick={() => toggleToolbar(item)}>
      {t('消息操作')}
    </button>
  )
}

function MessageMeta({ item, modelName, toolbarVisible, roleplayPersona }: MessageItemProps) {
  const { t } = useI18n()
  const { meta } = useAppearance()
  // A story is read without figures, until one asks for them.
  if (roleplayPersona && !toolbarVisible) return null
  if (item.role === 'user') {
    // A failed question shows no facts.
    return item.status !== 'failed' && <MetaLine parts={questionMeta(item, meta)} />
  }
  if (!hasAnswerMeta(item)) return null
  // The chip stands apart from the parts, so a stopped answer keeps its line even if the settings
  // leave no parts.
  const stopped = item.status === 'cancelled' && <Chip tone="neutral">{t('已停止')}</Chip>
  return <MetaLine parts={answerMeta(item, modelName, meta)} lead={stopped} />
}

function MetaLine({ parts, lead }: { readonly parts: readonly string[]; readonly lead?: ReactNode }) {
  if (parts.length === 0 && !lead) return null
  // Each part is its own key, so the parts of one message must differ.
  return (
    <p className="qc-msg-meta">
      {lead}
      {parts.map(part => (
        <span key={part}>{part}</span>
      ))}
    </p>
  )
}
