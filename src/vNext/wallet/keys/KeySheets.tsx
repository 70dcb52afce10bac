/*
 * Draws the sheets that concern existing keys and the model list, and opens at most one of them.
 * The page holds a single value that names the sheet and carries its key or keys; from it each
 * sheet gets its target, or null when it is not its turn. Closing goes back to the page, which
 * clears that value.
 */
import type { ApiKey } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useToast } from '../../shell/kit/ui'
import { CcSwitchImportSheet } from './desktop/CcSwitchImportSheet'
import { EditApiKeySheet } from './forms/EditApiKeySheet'
import type { ShownKeys } from './list/shownKeys'
import { ApiKeyDetailSheet } from './sheets/ApiKeyDetailSheet'
import { AvailableModelsSheet } from './sheets/AvailableModelsSheet'
import { BatchCopySheet } from './sheets/BatchCopySheet'
import { RevealKeySheet } from './sheets/RevealKeySheet'
import type { CopyDesk } from './useCopyDesk'
import type { ModelShelfDesk } from './useModelShelf'

/**
 * The name decides what comes along: nothing, one key or several. The checks below rely on 'key'
 * and 'keys' being separate fields.
 */
export type OpenKeySheet =
  | { readonly sheet: 'models' }
  | { readonly sheet: 'detail' | 'reveal' | 'edit' | 'import'; readonly key: ApiKey }
  | { readonly sheet: 'copy'; readonly keys: readonly ApiKey[] }

interface KeySheetsProps {
  readonly opened: OpenKeySheet | null
  readonly onClose: () => void
  readonly shown: ShownKeys
  readonly shelf: ModelShelfDesk
  readonly desk: CopyDesk
  /**
   * Rotation is not done here: the page answers this by raising its question.
   */
  readonly onRotate: (key: ApiKey) => void
}

/** What can lie over the page about the keys that there are; one at a time. */
export function KeySheets({ opened, onClose, shown, shelf, desk, onRotate }: KeySheetsProps) {
  const { t } = useI18n()
  const toast = useToast()
  // With { sheet: 'edit', key } open, keyIn('edit') gives the key and the other names give null.
  // Testing for 'key' first also rules out the sheets for models and copying, which have no such
  // field.
  const keyIn = (sheet: OpenKeySheet['sheet']) =>
    opened && 'key' in opened && opened.sheet === sheet ? opened.key : null
  return (
    <>
      <EditApiKeySheet
        target={keyIn('edit')}
        onClose={onClose}
        shelf={shelf}
        shown={shown}
        onUpdated={() => {
          // Closed first, so that the toast appears over the page and not over a finished form.
          onClose()
          toast(t('已保存'))
        }}
      />
      <RevealKeySheet target={keyIn('reveal')} onClose={onClose} onRotate={onRotate} />
      <ApiKeyDetailSheet target={keyIn('detail')} onClose={onClose} findModel={shelf.findModel} desk={desk} />
      <CcSwitchImportSheet
        target={keyIn('import')}
        onClose={onClose}
        modelsFor={shelf.modelsFor}
        onRotate={onRotate}
      />
      <AvailableModelsSheet open={opened?.sheet === 'models'} onClose={onClose} shelf={shelf} desk={desk} />
      <BatchCopySheet targets={opened?.sheet === 'copy' ? opened.keys : null} onClose={onClose} />
    </>
  )
}
