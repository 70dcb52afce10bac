import { type KeyboardEvent, useEffect, useRef } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { pushBackHandler } from '../../shell/kit/routing/backStack'
import { BusyButton, Button, isComposing, TextInput } from '../../shell/kit/ui'
import { addLinkFromUrl } from './attach'
import { useComposer, useComposerState } from './composerContext'

export function LinkRow() {
  const isOpen = useComposerState(state => state.linkOpen)
  return isOpen && <OpenLinkRow />
}

function OpenLinkRow() {
  const { t } = useI18n()
  const composer = useComposer()
  const url = useComposerState(state => state.linkUrl)
  const isBusy = useComposerState(state => state.linkBusy)
  const { setState } = composer.store
  const field = useRef<HTMLInputElement>(null)
  const close = () => setState({ linkOpen: false })

  // Not by `autoFocus`: the menu that opened this row gives the focus back to its button as it closes. Once more
  // when a page could not be read: the address wants to be corrected.
  useEffect(() => {
    if (!isBusy) field.current?.focus()
  }, [isBusy])

  useEffect(
    () =>
      pushBackHandler(() => {
        setState({ linkOpen: false })
        return true
      }),
    [setState],
  )

  const onKeyDown = (event: KeyboardEvent) => {
    if (isComposing(event)) return
    if (event.key === 'Enter') void addLinkFromUrl(composer)
    else if (event.key === 'Escape') close()
    else return
    event.preventDefault()
    event.stopPropagation()
  }
  return (
    <div className="qc-linkrow">
      <TextInput
        small
        type="url"
        ref={field}
        value={url}
        onChange={linkUrl => setState({ linkUrl })}
        onKeyDown={onKeyDown}
        disabled={isBusy}
        aria-label={t('网页链接')}
        placeholder={t('粘贴网页链接，如 https://…')}
      />
      <BusyButton
        small
        variant="primary"
        busy={isBusy}
        disabled={!url.trim()}
        onClick={() => void addLinkFromUrl(composer)}
      >
        {t('添加')}
      </BusyButton>
      <Button small variant="text" disabled={isBusy} onClick={close}>
        {t('取消')}
      </Button>
    </div>
  )
}
