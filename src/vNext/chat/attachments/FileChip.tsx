import { FileText, Link, X } from 'lucide-react'
import type { FileDescriptor } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatGroupedNumber } from '../../shell/kit/format'
import { IconButton } from '../../shell/kit/ui'

/** Where a link leads, as people say it: "example.com". */
export function linkHostLabel(url: string): string {
  return URL.canParse(url) ? new URL(url).hostname.replace(/^www\./, '') : url
}

interface FileChipProps {
  readonly file: Pick<FileDescriptor, 'name' | 'type' | 'chars' | 'url'>
  readonly onRemove?: () => void
  readonly disabled?: boolean
}

/** A file or link of a question. */
export function FileChip({ file: { name, type, chars, url }, onRemove, disabled }: FileChipProps) {
  const { t } = useI18n()
  const isLink = type === 'link'
  const Icon = isLink ? Link : FileText
  const detail = isLink
    ? url
      ? linkHostLabel(url)
      : t('链接')
    : t('{n} 字', { n: formatGroupedNumber(chars) })
  return (
    <span className="qc-filechip">
      <Icon size={18} className="qc-icon" />
      <span className="qc-filechip-text">
        <b className="qc-ellipsis">{name}</b>
        <small className="qc-ellipsis">{detail}</small>
      </span>
      {onRemove && (
        <IconButton label={t('移除 {name}', { name })} small disabled={disabled} onClick={onRemove}>
          <X size={15} className="qc-icon" />
        </IconButton>
      )}
    </span>
  )
}
