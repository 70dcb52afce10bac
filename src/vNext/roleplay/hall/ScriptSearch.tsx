import { Search, X } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IconButton, isComposing, TextInput } from '../../shell/kit/ui'

interface ScriptSearchProps {
  readonly value: string
  readonly onChange: (value: string) => void
  /** Also forgets what was searched for. */
  readonly onClose: () => void
}

export function ScriptSearch({ value, onChange, onClose }: ScriptSearchProps) {
  const { t } = useI18n()
  const input = useRef<HTMLInputElement>(null)
  useEffect(() => input.current?.focus(), [])
  return (
    <div className="qc-inputbox">
      <Search size={16} className="qc-icon" />
      <TextInput
        ref={input}
        enterKeyHint="search"
        aria-label={t('搜索剧本')}
        placeholder={t('搜剧本名 / 题材')}
        value={value}
        onChange={onChange}
        onKeyDown={event => {
          if (event.key === 'Escape' && !isComposing(event)) onClose()
        }}
      />
      <IconButton small label={t('关闭搜索')} onClick={onClose}>
        <X size={15} className="qc-icon" />
      </IconButton>
    </div>
  )
}
