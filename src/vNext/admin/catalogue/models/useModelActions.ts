import type { AdminModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { isModelUp } from '../../../shell/models'
import { MODEL_STATUS_LABELS, type RowAction } from '../../../shell/ui'
import { SWITCH_TEXTS, switchTarget } from './statusSwitch'
import type { useAppDefault } from './useAppDefault'
import type { ModelRemoval } from './useModelRemoval'
import type { StatusSwitching } from './useStatusSwitch'

/** Why nothing can be done to a list that is not fresh. */
export const STALE_SHELF_TEXT = '货架数据未刷新，操作可能覆盖别人的改动，请先重试刷新'

interface ModelActionSources {
  readonly isStale: boolean
  readonly edit: (model: AdminModel) => void
  readonly switching: StatusSwitching
  readonly appDefault: ReturnType<typeof useAppDefault>
  readonly removal: ModelRemoval
}

/** What can be done with each model of the list. Of each kind one action runs at a time. */
export function useModelActions({ isStale, edit, switching, appDefault, removal }: ModelActionSources) {
  const { t } = useI18n()
  const stale = isStale ? t(STALE_SHELF_TEXT) : undefined

  return (model: AdminModel): readonly RowAction[] => {
    const { id, displayName: name, isDefault = false, status } = model
    const texts = SWITCH_TEXTS[switchTarget(model)]
    const isOffShelf = !isDefault && !isModelUp(model)
    return [
      { label: t('编辑'), disabled: isStale, title: stale, onSelect: () => edit(model) },
      {
        label: t(texts.action),
        name: t(texts.name, { name }),
        busy: switching.busyTarget === id,
        disabled: isStale || switching.busy,
        title: stale,
        onSelect: () => switching.press(model),
      },
      {
        label: t(isDefault ? '取消默认' : '设为默认'),
        name: t(isDefault ? '取消 App 初始模型：{name}' : '设为 App 初始模型：{name}', { name }),
        busy: appDefault.isBusyWith(model),
        disabled: isStale || appDefault.busy || isOffShelf,
        title:
          stale ??
          (isOffShelf
            ? t('「{status}」的模型不在货架上，不能设为 App 初始模型；先把状态改回「正常」', {
                status: t(MODEL_STATUS_LABELS[status]),
              })
            : undefined),
        onSelect: () => appDefault.press(model),
      },
      {
        label: t('删除'),
        name: t('删除 {name}', { name }),
        danger: true,
        busy: removal.busyTarget === id,
        disabled: isStale || removal.busy,
        title: stale,
        onSelect: () => removal.ask(model),
      },
    ]
  }
}
