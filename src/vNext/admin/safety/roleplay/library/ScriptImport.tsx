import { Upload } from 'lucide-react'
import { useRef } from 'react'
import { useApi, useSession } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { writeKept } from '../../../../shell/kit/data/keptViews'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useKept, useKeptPlace } from '../../../../shell/kit/data/useKept'
import { useLeaveGuard } from '../../../../shell/kit/routing/leaveGuard'
import { BusyButton, Dialog, useToast } from '../../../../shell/kit/ui'
import { importScripts } from './importScripts'
import { RESULT_TOAST_MS } from './SelectionBar'

const REFUSALS = 'refused scripts'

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
  const [refusals, setRefusals] = useKept<readonly string[]>(REFUSALS, [])
  const refusalsPlace = useKeptPlace(REFUSALS)
  const bring = useAction({
    send: async (files: readonly File[]) => {
      const isSameUser = () => store.getUser()?.id === user?.id
      const { importedCount: n, refusals, cutFiles } = await importScripts(api, files, isSameUser)
      const m = refusals.length
      // Also to those who went on to another page meanwhile; the reasons wait until they come back.
      if (isSameUser()) {
        if (refusalsPlace) writeKept(refusalsPlace, refusals)
        toast(
          m === 0 ? t('导入 {n} 本，全部待上架', { n }) : t('导入 {n} 本，{m} 本被拒', { n, m }),
          RESULT_TOAST_MS,
        )
        if (cutFiles.length > 0) {
          const names = cutFiles.join(t('、'))
          toast(t('文件较长，只读入了前 5 万字：{names}', { names }), RESULT_TOAST_MS)
        }
      }
      return refusals
    },
    onDone: refusals => {
      setRefusals(refusals)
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
        open={refusals.length > 0}
        onClose={() => setRefusals([])}
        title={t('{n} 本被拒——逐条原因', { n: refusals.length })}
      >
        {refusals.map(refusal => (
          <p key={refusal}>{refusal}</p>
        ))}
        <p>{t('按提示改稿后把这几个文件重新导入即可（成功的那些已入库，不用重导）。')}</p>
      </Dialog>
    </>
  )
}
