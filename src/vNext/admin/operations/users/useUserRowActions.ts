import { useCallback } from 'react'
import type { AdminUser } from '../../../core/api/types'
import { useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'
import type { RowAction } from '../../../shell/kit/ui'
import { useDragReorder } from '../../shared/useDragReorder'
import { USER_ROW_ACTIONS, type UserAction, type UserQuestion, userAction } from './userActions'

const ACTION_ORDER_KEY = 'qc.admin.users.actions.v1'

const nameOf = (action: UserAction) => action

/**
 * What the viewer may do with a user, in the order that the staff at this device have given it. The function
 * stays the same until an action looks different: the rows are then left alone.
 */
export function useUserRowActions(
  groups: 'loading' | 'ready' | 'error',
  ask: (question: UserQuestion) => void,
): (user: AdminUser) => readonly RowAction[] {
  const { t } = useI18n()
  const viewer = useSession().user
  const from = useHashRoute().query.get('from')
  const { orderedItems, dragProps, dropClass } = useDragReorder(USER_ROW_ACTIONS, nameOf, ACTION_ORDER_KEY)

  return useCallback(
    user => {
      const actions = orderedItems.flatMap((name): RowAction[] => {
        const action = userAction(name, user, { t, viewer, from, groups, ask })
        // One row is dragged in, all rows take the new order.
        const props = { ...dragProps(name, user.id), className: dropClass(name, user.id) }
        return action ? [{ ...action, id: name, props }] : []
      })
      return viewer?.role === 'admin' ? actions : [...actions, { label: t('只读'), isNote: true }]
    },
    [t, viewer, from, groups, ask, orderedItems, dragProps, dropClass],
  )
}
