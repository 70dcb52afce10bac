/*
 * Lets an admin choose the model that each module offers first. A choice goes from the select
 * through useAction to the api, whose answer holds the new ids and is laid over the loaded
 * defaults at once. A reload of the defaults follows, and for chat one of the model list too. One
 * action serves all the selects, so while a choice is being saved none of them can be changed.
 */
import { memo } from 'react'
import type { AdminModel, ModelModule } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { makeIdempotencyKey } from '../../../core/idempotency'
import { isInDoubt } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'
import { Card, classes, Select, Spinner, useToast } from '../../../shell/kit/ui'
import { SkeletonRows } from '../../../shell/kit/ui/SkeletonRows'
import { AdminLoaded } from '../../frame/AdminPage'
import { MODULE_DEFAULT_KINDS, moduleDefaultOptions } from './moduleDefaults'
import './moduleDefaults.css'
import type { ModuleDefaults } from './useModuleDefaults'

interface ModuleDefaultsCardProps {
  readonly models: readonly AdminModel[]
  readonly defaults: AsyncResourceState<ModuleDefaults>
  /** The chat default has changed, which the list marks. */
  readonly onChanged: () => void
}

interface Choice {
  readonly kind: ModelModule
  /**
   * Null clears the choice. The select itself knows only texts, so null is shown as '' and '' is
   * sent as null.
   */
  readonly modelId: string | null
}

/** Drawn anew only with another list: each select may offer hundreds of models. */
export const ModuleDefaultsCard = memo(function ModuleDefaultsCard({
  models,
  defaults,
  onChanged,
}: ModuleDefaultsCardProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()

  // What has been saved here lies over the loaded defaults, so the select shows the new model
  // without waiting for the reload.
  const [settings, change] = useLocalChanges(defaults.data)

  const choice = useAction({
    send: ({ kind, modelId }: Choice) =>
      // Each choice is one of its own: the same model may be chosen again after another.
      api.admin.setModuleDefaultModel(kind, modelId, makeIdempotencyKey(`default-models:${kind}`)),
    // Tells which select is busy: busyTarget is compared with its kind to place the spinner.
    targetOf: ({ kind }) => kind,
    onDone: (ids, { kind, modelId }) => {
      // The answer replaces the ids as a whole, while the allowed names stay as they were loaded.
      change(settings => ({ ...settings, ids }))
      const moduleName = t(MODULE_DEFAULT_KINDS.find(item => item.kind === kind)?.label ?? '')
      // Null only after clearing, which picks the other message. A model that is missing from the
      // list is named by its id.
      const name = models.find(({ id }) => id === modelId)?.displayName ?? modelId
      toast(
        name === null
          ? t('已清除{kind}首选模型，回落第一个可用', { kind: moduleName })
          : t('已把「{name}」设为{kind}首选模型', { name, kind: moduleName }),
      )
      // What is on its way may have been read before the change.
      defaults.reload()
      // Rows mark the chat default alone, so the other modules need no new list.
      if (kind === 'chat') onChanged()
    },
    // When the answer was lost the change may have been made, so calling it failed would be wrong:
    // false leaves that case to useAction. Other errors are told here, and true says so.
    onFail: error => {
      if (isInDoubt(error)) return false
      toast(t('设置失败：{reason}', { reason: error.message }))
      return true
    },
    isRepeatable: true,
  })

  return (
    <Card className="qc-module-defaults" aria-label={t('各模块首选模型')}>
      <header>
        <h2>{t('各模块首选模型')}</h2>
        <p>
          {t(
            '用户第一次进入各模块时预选的模型，用户可以自己改；改动即时生效，不用发版。生图 / 生视频只列已定价且在售的档位；酒馆名单非空时只能从名单里选（名单在「酒馆」页维护）。',
          )}
        </p>
      </header>
      <AdminLoaded
        state={defaults}
        skeleton={<SkeletonRows count={4} height={36} radius={12} className="is-coming" />}
      >
        {data => {
          // Null or undefined settings mean that nothing has been changed here, and the loaded
          // data stands.
          const { ids, allowed } = settings ?? data
          return (
            <div>
              {MODULE_DEFAULT_KINDS.map(item => {
                // The other selects are disabled meanwhile too, but only this one shows that it is
                // saving.
                const isSaving = choice.busyTarget === item.kind
                return (
                  <div key={item.kind} className={classes('qc-module-default', isSaving && 'is-busy')}>
                    <Select
                      caption={t(item.label)}
                      value={ids[item.kind] ?? ''}
                      options={moduleDefaultOptions(item, models, allowed, ids[item.kind])}
                      disabled={choice.busy}
                      onChange={id => choice.run({ kind: item.kind, modelId: id || null })}
                    />
                    {isSaving && <Spinner size={14} />}
                  </div>
                )
              })}
            </div>
          )
        }}
      </AdminLoaded>
    </Card>
  )
})
