/*
 * Builds the four buttons of a row: edit, switch the status, set or clear the default, and delete.
 * The work itself is done by the sources passed in; here it is only decided what each button says,
 * whether it is disabled and why. What the buttons show comes from the values of the current
 * render, whereas a press reads the latest sources through a ref.
 */
import { useCallback } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { isModelUp } from '../../../shell/kit/models'
import type { RowAction } from '../../../shell/kit/ui'
import { statusLabel } from './shelfGroups'
import { SWITCH_TEXTS, switchTarget } from './statusSwitch'
import { defaultTarget } from './useAppDefault'

/** Why nothing can be done to a list that is not fresh. */
export const STALE_SHELF_TEXT = '货架数据未刷新，操作可能覆盖别人的改动，请先重试刷新'

interface ModelActionSources {
  readonly isStale: boolean
  readonly edit: (model: AdminModel) => void
  /** Of each kind one runs at a time; `busyTarget` names its model. */
  readonly switching: ModelAction
  /**
   * Its `busyTarget` is the result of `defaultTarget`, not simply the id of the row.
   */
  readonly appDefault: ModelAction
  readonly removal: ModelAction
}

/**
 * `busyTarget` is null while nothing runs, and the buttons rely on that to be enabled.
 */
interface ModelAction {
  readonly busyTarget: string | null
  readonly press: (model: AdminModel) => void
}

/** What can be done with each model of the list. The function changes only with what the buttons show. */
export function useModelActions(sources: ModelActionSources) {
  const { t } = useI18n()
  // Handlers go through this ref, so the callback below need not depend on the source objects,
  // which may be new on each render.
  const latest = useLatest(sources)
  const { isStale } = sources
  const switched = sources.switching.busyTarget
  const defaulted = sources.appDefault.busyTarget
  const removed = sources.removal.busyTarget

  return useCallback(
    (model: AdminModel): readonly RowAction[] => {
      const { id, displayName: name, isDefault = false, status } = model
      const stale = isStale ? t(STALE_SHELF_TEXT) : undefined
      // Undefined means that the button may be used. The current default is let through even when
      // it is off the shelf, because for it the press clears the default.
      const offShelf =
        isDefault || isModelUp(model)
          ? undefined
          : t('「{status}」的模型不在货架上，不能设为 App 初始模型；先把状态改回「正常」', {
              status: t(statusLabel(status)),
            })
      const texts = SWITCH_TEXTS[switchTarget(model)]
      // Wraps each handler, since `disabled` reflects only the last render. On a stale list the
      // press does nothing.
      const press = (act: (sources: ModelActionSources) => void) => () => {
        // The list may have become old since the button was drawn.
        if (!latest.current.isStale) act(latest.current)
      }
      // A running action disables its own kind of button in all rows but is marked busy in one.
      // While "a" is being switched, row "b" cannot be switched, yet it can still be deleted or
      // edited. Where a button has two reasons to be disabled, the title gives the stale list
      // first.
      return [
        { label: t('编辑'), disabled: isStale, title: stale, onSelect: press(({ edit }) => edit(model)) },
        {
          id: 'status',
          label: t(texts.action),
          name: t(texts.name, { name }),
          busy: switched === id,
          disabled: isStale || switched !== null,
          title: stale,
          onSelect: press(({ switching }) => switching.press(model)),
        },
        {
          id: 'default',
          label: t(isDefault ? '取消默认' : '设为默认'),
          name: t(isDefault ? '取消默认 App 初始模型：{name}' : '设为默认 App 初始模型：{name}', { name }),
          busy: defaulted === defaultTarget(model),
          disabled: isStale || defaulted !== null || offShelf !== undefined,
          title: stale ?? offShelf,
          onSelect: press(({ appDefault }) => appDefault.press(model)),
        },
        {
          label: t('删除'),
          name: t('删除 {name}', { name }),
          danger: true,
          busy: removed === id,
          disabled: isStale || removed !== null,
          title: stale,
          onSelect: press(({ removal }) => removal.press(model)),
        },
      ]
    },
    [t, latest, isStale, switched, defaulted, removed],
  )
}
