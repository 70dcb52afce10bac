/*
 * Lists the user accounts and changes their status, role, model groups, note and wallet, and hands
 * out temporary passwords. Each change first finds the user, then checks the input, and last calls
 * `changeUser`, which swaps a new object into `state.adminUsers`. A refusal thrown on the way
 * therefore leaves the account as it was.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminUser, Page } from '../../../core/api/types'
import { API_ERROR_CODES } from '../../../core/errors'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { randomCode, randomUuid } from '../../engine/ids'
import { EMPTY_PAGE } from '../../engine/paging'
import { resolveGroupBindings } from '../../shared/checks'
import { isChosen, textSearch } from '../../shared/filters'
import { changedWallet } from '../../shared/money'

/**
 * Counted in UTF-16 units, as `length` does, so some emoji take two or more.
 */
const MAX_NOTE = 500

/**
 * Gives 'qc' and three lower-case groups of four characters, joined by hyphens.
 */
const temporaryPassword = () =>
  ['qc', ...Array.from({ length: 3 }, () => randomCode(4).toLowerCase())].join('-')

const userNotFoundError = () => refusal(404, 'USER_NOT_FOUND', '用户不存在')

/** The accounts, and what operators may change about them. */
export function userOperations({ state, nowText, write, writeOnce, adminRead }: DemoContext) {
  // `missing` is a function, so an error is built only when the lookup fails, and callers can
  // choose which error it is.
  function findUser(userId: string, missing = () => notFoundError('用户')): AdminUser {
    const user = state.adminUsers.find(({ id }) => id === userId)
    if (!user) throw missing()
    return user
  }

  // Only top-level fields are merged, so a nested object such as the wallet must be passed
  // complete. The `user` passed in keeps its old values; use the returned one afterwards.
  function changeUser(user: AdminUser, change: Partial<AdminUser>): AdminUser {
    const changed = { ...user, ...change }
    state.adminUsers = state.adminUsers.map(known => (known.id === user.id ? changed : known))
    return changed
  }

  return {
    users: query =>
      adminRead<Page<AdminUser>>(
        () => {
          const matches = textSearch(query?.query)
          const items = state.adminUsers.filter(
            ({ status, email, displayName }) =>
              isChosen(query?.status, status) && matches(email, displayName),
          )
          // The full list goes out at once, hence no next cursor.
          return { items, nextCursor: null }
        },
        { emptyValue: EMPTY_PAGE },
      ),

    updateUserStatus: (userId, status) => write(() => changeUser(findUser(userId), { status })),
    setUserRole: (userId, role) => write(() => changeUser(findUser(userId), { role })),

    resetUserPassword: (userId, key) =>
      writeOnce('admin.user-password.reset', key, { userId }, () => {
        // Checked before the lookup, so operators are sent to their own account page and no
        // password is made.
        if (userId === state.me.id) {
          throw refusal(400, 'CANNOT_RESET_SELF', '请在「账号与安全」里修改自己的密码')
        }
        return { user: findUser(userId), tempPassword: temporaryPassword() }
      }),

    setUserModelGroups: (userId, groupIds) =>
      write(() => {
        const user = findUser(userId, userNotFoundError)
        // Resolved before the change, so ids that make it throw leave the old groups in place.
        const modelGroups = resolveGroupBindings(state, groupIds)
        changeUser(user, { modelGroups })
        return { modelGroups }
      }),

    setUserNote: (userId, note) =>
      write(() => {
        const user = findUser(userId, userNotFoundError)
        // Trimmed before measuring: 500 characters with spaces around them pass, 501 do not. A
        // note of blanks is stored as null, which clears it.
        const text = note.trim()
        if (text.length > MAX_NOTE) throw refusal(400, 'NOTE_TOO_LONG', `备注最长 ${MAX_NOTE} 字`)
        const { adminNote } = changeUser(user, { adminNote: text || null })
        return { userId, adminNote }
      }),

    adjustWallet: (input, key) =>
      writeOnce('admin.wallet.adjust', key, input, () => {
        const { userId, amountMicrounits, reason, expectedCurrentMicrounits: expected } = input
        const user = findUser(userId)
        // Guards against adjusting a balance that has moved since the operator saw it. Leaving the
        // expected value out skips the check, while an expected 0 is still compared.
        if (expected !== undefined && expected !== user.wallet.availableMicrounits) {
          throw refusal(409, API_ERROR_CODES.CONFLICT, '该用户余额刚发生变化，请刷新后重新调整')
        }
        // The same time goes to the wallet change and the returned entry.
        const createdAt = nowText()
        const wallet = changedWallet(user.wallet, { availableMicrounits: amountMicrounits }, createdAt)
        changeUser(user, { wallet })
        // The balances after the change are read from the new wallet, so the entry matches what
        // was stored.
        return {
          id: randomUuid(),
          type: 'adjustment',
          amountMicrounits,
          availableAfterMicrounits: wallet.availableMicrounits,
          reservedAfterMicrounits: wallet.reservedMicrounits,
          status: 'posted',
          referenceType: 'admin_adjustment',
          referenceId: `adj_${randomCode(6)}`,
          description: reason,
          createdAt,
        }
      }),
  } satisfies Partial<QichuanApi['admin']>
}
