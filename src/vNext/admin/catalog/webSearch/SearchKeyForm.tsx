/*
 * Lets the user type, reveal and save the key of the provider on show, enable a key that is
 * already stored, or ask for its deletion. Text, visibility, busy state and error all live in
 * `keys`, so the form only displays them and calls back. Deleting merely raises a flag here; the
 * question itself is drawn by the card around the form.
 */
import { Eye, EyeOff } from 'lucide-react'
import type { WebSearchKeyState } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton, Button, FieldError, Form, IconButton } from '../../../shell/kit/ui'
import { isSavedHere, suffixText } from './searchKeys'
import { findSearchProvider, searchProviderName } from './searchProviders'
import type { SearchKeysState } from './useSearchKeys'

/**
 * Ties the label and the hint to the input, so only one such form may be on the page at a time.
 */
const KEY_BOX = 'admin-web-search-key'

interface SearchKeyFormProps {
  readonly keys: SearchKeysState
  /** Of the provider on show. */
  readonly state: WebSearchKeyState
}

/**
 * Enter and the save button both lead to keys.save. The button is disabled for blank text but
 * Enter is not, so keys.save has to deal with an empty box itself.
 */
export function SearchKeyForm({ keys, state }: SearchKeyFormProps) {
  const { t } = useI18n()
  const { provider, config, keyText, isKeyVisible, isBusy, error } = keys
  const name = searchProviderName(provider)
  // True for a stored key whose provider is not searching, such as 博查搜索 while Tavily is active.
  // Enabling then becomes the primary button and takes the busy sign, and saving steps back to a
  // ghost button, so the two never both look primary or busy.
  const canActivate = state.configured && config?.provider !== provider
  // Shows what a click will do, not the present state. The capital letter is needed for JSX to
  // treat the variable as a component.
  const Icon = isKeyVisible ? EyeOff : Eye
  return (
    <Form className="qc-admin-field" onSubmit={keys.save}>
      <label htmlFor={KEY_BOX}>{t('act.searchKeyField')}</label>
      <div className="qc-inputbox">
        <input
          id={KEY_BOX}
          className="qc-input is-sm"
          type={isKeyVisible ? 'text' : 'password'}
          // Browsers fill a saved password into any other field of this type.
          autoComplete="new-password"
          autoCapitalize="none"
          spellCheck={false}
          value={keyText}
          placeholder={
            isSavedHere(state)
              ? t('输入新 Key 以替换（{name} 当前尾号 {suffix}）', { name, suffix: suffixText(state) })
              : t(findSearchProvider(provider)?.keyPlaceholder ?? '')
          }
          readOnly={isBusy}
          aria-invalid={error ? true : undefined}
          aria-describedby={`${KEY_BOX}-hint`}
          onChange={event => keys.setKeyText(event.target.value)}
        />
        <IconButton label={t(isKeyVisible ? '隐藏 API Key' : '显示 API Key')} onClick={keys.toggleKey}>
          <Icon size={17} className="qc-icon" />
        </IconButton>
      </div>
      <p id={`${KEY_BOX}-hint`} className="qc-hint">
        {t(
          '各家的 Key 各存一份、互不覆盖；保存后输入框会立即清空，之后只能看到末四位，不能从栖川取回完整 Key。',
        )}
      </p>
      {error && <FieldError>{error}</FieldError>}
      <div className="qc-search-acts">
        {canActivate && (
          <BusyButton small variant="primary" busy={isBusy} onClick={keys.activate}>
            {t('启用 {name}', { name })}
          </BusyButton>
        )}
        {/* No submit button: a disabled one would keep Enter from saying what is wrong. */}
        <BusyButton
          small
          variant={canActivate ? 'ghost' : 'primary'}
          busy={isBusy && !canActivate}
          disabled={isBusy || keyText.trim() === ''}
          onClick={keys.save}
        >
          {t('保存并启用')}
        </BusyButton>
        {isSavedHere(state) && (
          <Button small variant="ghost" disabled={isBusy} onClick={() => keys.setIsRemoving(true)}>
            {t('删除 {name} 的 Key', { name })}
          </Button>
        )}
      </div>
    </Form>
  )
}
