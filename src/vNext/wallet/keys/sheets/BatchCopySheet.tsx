import { useEffect, useState } from 'react'
import type { ApiKey } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, FieldError, Sheet, Skeleton, StateBlock, TextArea } from '../../../shell/kit/ui'
import { useSheetSubject } from '../../../shell/kit/ui/modal/useSheetAbout'
import { CopyAction } from '../CopyLine'
import { formatKeyExport } from '../keyTexts'
import { useCopyDesk } from '../useCopyDesk'
import { readSecrets, type SecretsRead } from './readSecrets'
import './keySheets.css'

const MAX_LINES = 10

interface BatchCopySheetProps {
  /** Open while there are some. */
  readonly targets: readonly ApiKey[] | null
  readonly onClose: () => void
}

export function BatchCopySheet({ targets, onClose }: BatchCopySheetProps) {
  const { subject: keys, visit } = useSheetSubject(targets)
  return keys && <SecretsOf key={visit} keys={keys} open={targets !== null} onClose={onClose} />
}

interface SecretsOfProps {
  readonly keys: readonly ApiKey[]
  readonly open: boolean
  readonly onClose: () => void
}

function SecretsOf({ keys, open, onClose }: SecretsOfProps) {
  const { t } = useI18n()
  const reading = useSecrets(keys)
  const hasRows = 'rows' in reading && reading.rows.length > 0
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('批量复制')}
      footnote={hasRows && t('密钥之后也可以在列表里随时查看，请妥善保管，不要发给他人')}
    >
      <div className="qc-keysecret">
        {'done' in reading && (
          <>
            <p role="status">{t('正在读取 {done}/{total}', { done: reading.done, total: keys.length })}</p>
            <Skeleton height={120} radius={10} />
          </>
        )}
        {'rows' in reading && (
          <>
            {hasRows ? <Export {...reading} /> : <StateBlock title={t('没有可复制的密钥')} />}
            <Notes {...reading} />
            <div className="qc-keysecret-do">
              {hasRows && <CopyExport {...reading} />}
              <Button variant="ghost" onClick={onClose}>
                {t('关闭')}
              </Button>
            </div>
          </>
        )}
      </div>
    </Sheet>
  )
}

function useSecrets(keys: readonly ApiKey[]): { readonly done: number } | SecretsRead {
  const { apiKeys } = useApi()
  const [reading, setReading] = useState<{ readonly done: number } | SecretsRead>({ done: 0 })
  useEffect(() => {
    let isWanted = true
    const read = async () => {
      setReading({ done: 0 })
      const secrets = await readSecrets(
        keys,
        apiKeys.reveal,
        () => isWanted,
        done => setReading({ done }),
      )
      if (secrets) setReading(secrets)
    }
    void read()
    return () => {
      isWanted = false
    }
  }, [keys, apiKeys])
  return reading
}

function Export({ rows }: SecretsRead) {
  const { t } = useI18n()
  return (
    <TextArea
      readOnly
      className="qc-keyexport"
      aria-label={t('批量复制')}
      rows={Math.min(MAX_LINES, rows.length + 1)}
      value={formatKeyExport(rows)}
      onChange={() => {}}
      onFocus={event => event.target.select()}
    />
  )
}

function CopyExport({ rows, legacyCount }: SecretsRead) {
  const { t } = useI18n()
  const desk = useCopyDesk()
  const counts = { n: rows.length, m: legacyCount }
  return (
    <CopyAction
      primary
      text={formatKeyExport(rows)}
      label="复制全部"
      field="all"
      desk={desk}
      done={t(
        legacyCount > 0 ? '已复制 {n} 把；{m} 把为旧密钥无法读取（轮换后可复制）' : '已复制 {n} 把',
        counts,
      )}
    />
  )
}

function Notes({ legacyCount, failedNames }: SecretsRead) {
  const { t } = useI18n()
  return (
    <>
      {legacyCount > 0 && <p className="qc-hint">{t('{m} 把为旧密钥，轮换后可复制', { m: legacyCount })}</p>}
      {failedNames.length > 0 && (
        <FieldError>
          {t('{n} 把读取失败：{names}', { n: failedNames.length, names: failedNames.join(t('、')) })}
        </FieldError>
      )}
    </>
  )
}
