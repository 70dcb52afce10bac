import { Plus } from 'lucide-react'
import { useState } from 'react'
import type { ModelAlias } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { isInDoubt } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { formatDate } from '../../../shell/kit/format'
import { BusyButton, ConfirmDialog, Field, Form, Skeleton, TextInput, useToast } from '../../../shell/kit/ui'
import { AdminLoaded } from '../../frame/AdminPage'
import { QuietLabel } from '../../shared/QuietLabel'
import './aliases.css'
import { aliasFault } from './aliasRules'

interface ModelAliasSectionProps {
  readonly modelId: string
  /** A new alias while it is typed: the editor around it must know what would be lost. */
  readonly text: string
  readonly invalid?: boolean
  readonly onType: (text: string) => void
}

/** The other names of a model. Each change is written at once, whatever becomes of the form around it. */
export function ModelAliasSection({ modelId, text, invalid = false, onType }: ModelAliasSectionProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [fault, setFault] = useState<string | null>(null)
  const [doomed, setDoomed] = useState<string | null>(null)
  const aliases = useAsyncResource(() => api.admin.modelAliases(modelId), [api, modelId], {
    keepDataOnError: true,
  })

  const creation = useAction({
    send: (alias: string, key) => api.admin.createModelAlias(modelId, alias, key),
    key: { name: 'model-alias-create', life: 'unchanged' },
    onDone: (_, alias) => {
      // What was typed meanwhile stays.
      if (text.trim() === alias) onType('')
      toast(t('别名已添加'))
      aliases.reload()
    },
    inline: true,
  })
  const removal = useAction({
    send: (alias: string) => api.admin.deleteModelAlias(modelId, alias),
    targetOf: alias => alias,
    isRepeatable: true,
    onDone: () => {
      toast(t('别名已删除'))
      setDoomed(null)
      aliases.reload()
    },
    onFail: ({ status }) => {
      if (status !== 404) return false
      // Somebody else has deleted it: that is what was wanted.
      setDoomed(null)
      aliases.reload()
      return true
    },
  })

  const add = (known: readonly ModelAlias[]) => {
    if (creation.busy) return
    const alias = text.trim()
    // What the list holds may be this very alias, whose answer was lost.
    const isSentAgain = creation.error !== null && isInDoubt(creation.error)
    const found = aliasFault(alias, isSentAgain ? [] : known)
    setFault(found && t(found))
    if (!found) creation.run(alias)
  }

  return (
    <>
      <Field
        className="qc-admin-field"
        label={<QuietLabel text={t('开发者 API 别名（选填）')} />}
        hint={t(
          '开发者调用 API 时可以用别名代替模型 ID；同一模型可挂多条，没有「编辑」——改名要先删旧的再加新的',
        )}
        error={fault ?? creation.error?.message}
      >
        <AdminLoaded state={aliases} skeleton={<Skeleton height={32} />}>
          {known => (
            <>
              {known.length === 0 && <p className="qc-hint">{t('还没有别名')}</p>}
              {known.map(({ alias, createdAt }) => (
                <div key={alias} className="qc-alias">
                  <code className="qc-admin-code">{alias}</code>
                  <small>{formatDate(createdAt)}</small>
                  <BusyButton
                    small
                    variant="text-danger"
                    busy={removal.busyTarget === alias}
                    disabled={removal.busy}
                    aria-label={t('删除别名 {alias}', { alias })}
                    onClick={() => setDoomed(alias)}
                  >
                    {t('删除')}
                  </BusyButton>
                </div>
              ))}
              <Form className="qc-alias-new" onSubmit={() => add(known)}>
                <TextInput
                  small
                  data-field="newAlias"
                  invalid={invalid}
                  value={text}
                  placeholder={t('新增别名，如 gpt-latest')}
                  autoComplete="off"
                  autoCapitalize="none"
                  spellCheck={false}
                  onChange={next => {
                    onType(next)
                    setFault(null)
                    creation.clearError()
                  }}
                />
                <BusyButton small type="submit" busy={creation.busy}>
                  <Plus size={14} className="qc-icon" />
                  {t('添加')}
                </BusyButton>
              </Form>
            </>
          )}
        </AdminLoaded>
      </Field>
      <ConfirmDialog
        open={doomed !== null}
        title={t('删除别名 {alias}？', { alias: doomed ?? '' })}
        message={t('删除后开发者用这个别名调用会立即失效；模型本身与其余别名不受影响。')}
        confirmText="删除"
        danger
        pending={removal.busy}
        onConfirm={() => doomed !== null && removal.run(doomed)}
        onCancel={() => setDoomed(null)}
      />
    </>
  )
}
