import { Upload } from 'lucide-react'
import { useRef } from 'react'
import { useApi, useSession } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { translate } from '../../../../core/i18n/translate'
import { writeKept } from '../../../../shell/kit/data/keptViews'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useKept, useKeptPlace } from '../../../../shell/kit/data/useKept'
import { useLeaveGuard } from '../../../../shell/kit/routing/leaveGuard'
import { BusyButton, Dialog, useToast } from '../../../../shell/kit/ui'
import { importScripts, type Leftovers } from './importScripts'
import { RESULT_TOAST_MS } from './SelectionBar'

const LEFTOVERS = 'import leftovers'
const NOTHING_LEFT: Leftovers = { refusals: [], unanswered: [] }

interface ScriptImportProps {
  /** Without its button it goes on with what it has begun, and tells how that went. */
  readonly isOffered: boolean
  readonly onImported: () => void
}

/** Text files become scripts that wait to be published. */
export function ScriptImport({ isOffered, onImported }: ScriptImportProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const { store, user } = useSession()
  const input = useRef<HTMLInputElement>(null)
  const [{ refusals, unanswered }, setLeftovers] = useKept(LEFTOVERS, NOTHING_LEFT)
  const leftoversPlace = useKeptPlace(LEFTOVERS)
  const bring = useAction({
    send: async (files: readonly File[]) => {
      const isSameUser = () => store.getUser()?.id === user?.id
      const { importedCount, cutFiles, ...leftovers } = await importScripts({
        admin: api.admin,
        files,
        userId: user?.id ?? '',
        isWanted: isSameUser,
      })
      // Also to those who went on to another page meanwhile; the reasons wait until they come back.
      if (isSameUser()) {
        if (leftoversPlace) writeKept(leftoversPlace, leftovers)
        toast(resultText(importedCount, leftovers), RESULT_TOAST_MS)
        if (cutFiles.length > 0) {
          const names = cutFiles.join(t('、'))
          toast(t('文件较长，只读入了前 5 万字：{names}', { names }), RESULT_TOAST_MS)
        }
      }
      return leftovers
    },
    onDone: leftovers => {
      setLeftovers(leftovers)
      onImported()
    },
  })
  // The import goes on while one looks at other pages; a reload would end it.
  useLeaveGuard(bring.busy, leave => leave())

  return (
    <>
      {isOffered && (
        <BusyButton small busy={bring.busy} onClick={() => input.current?.click()}>
          <Upload size={15} className="qc-icon" />
          {t('批量导入 txt')}
        </BusyButton>
      )}
      <input
        ref={input}
        type="file"
        hidden
        multiple
        accept=".txt,text/plain"
        aria-label={t('批量导入 txt')}
        onChange={({ target }) => {
          const files = [...(target.files ?? [])]
          // Emptied, so that the same files can be picked again.
          target.value = ''
          if (files.length > 0) bring.run(files)
        }}
      />
      <Dialog
        open={refusals.length + unanswered.length > 0}
        onClose={() => setLeftovers(NOTHING_LEFT)}
        title={
          refusals.length > 0
            ? t('{n} 本被拒——逐条原因', { n: refusals.length })
            : t('{n} 本没有等到回复', { n: unanswered.length })
        }
      >
        {refusals.map(refusal => (
          <p key={refusal}>{refusal}</p>
        ))}
        {refusals.length > 0 && (
          <p>{t('按提示改稿后把这几个文件重新导入即可（成功的那些已入库，不用重导）。')}</p>
        )}
        {unanswered.length > 0 && (
          <p>
            {t('没有等到回复，可能已经入库：{names}。把这几个文件再导入一次即可，不会多出一本。', {
              names: unanswered.join(t('、')),
            })}
          </p>
        )}
      </Dialog>
    </>
  )
}

function resultText(n: number, { refusals, unanswered }: Leftovers): string {
  if (refusals.length > 0) return translate('导入 {n} 本，{m} 本被拒', { n, m: refusals.length })
  if (unanswered.length > 0) return translate('导入 {n} 本，{m} 本没有等到回复', { n, m: unanswered.length })
  return translate('导入 {n} 本，全部待上架', { n })
}
