import { Search } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { TextInput } from '../../shell/kit/ui'

interface ConversationSearchProps {
  readonly query: string
  readonly onChange: (query: string) => void
  readonly small: boolean
}

export function ConversationSearch({ query, onChange, small }: ConversationSearchProps) {
  const { t } = useI18n()
  return (
    <div className="qc-inputbox qc-conv-search">
      <Search size={small ? 15 : 16} className="qc-icon" />
      <TextInput
        small={small}
        value={query}
        onChange={onChange}
        placeholder={t('搜索会话')}
        aria-label={t('搜索会话')}
      />
    </div>
  )
}
