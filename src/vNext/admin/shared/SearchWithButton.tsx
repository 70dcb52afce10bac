import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, SearchInput } from '../../shell/kit/ui'

interface SearchWithButtonProps {
  readonly label: string
  readonly placeholder: string
  readonly text: string
  readonly onChange: (text: string) => void
  /** With Enter, with the button, and when the field is cleared. */
  readonly onSearch: (text: string) => void
}

/** For a toolbar: a search that waits until it is asked for. */
export function SearchWithButton({ text, onSearch, ...field }: SearchWithButtonProps) {
  const { t } = useI18n()
  return (
    <>
      <SearchInput {...field} value={text} onSearch={onSearch} />
      <Button small onClick={() => onSearch(text)}>
        {t('搜索')}
      </Button>
    </>
  )
}
