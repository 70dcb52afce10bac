/*
 * Handles what operators set for everyone: invitations, the referral campaign, the check-in rules
 * and the official presets. Input is checked before `state` is touched, so a refused call leaves
 * the old values standing. Partial updates go through `patched`, where a field left undefined
 * keeps its stored value. The check-in rules also carry a revision that the caller must send back,
 * which stops one operator from overwriting another's save.
 */
import type { CheckinConfig, Invite } from '../../core/api/types'
import { demoUser } from '../../core/demo/session'
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { businessDay } from '../engine/days'
import { notFoundError, refusal } from '../engine/errors'
import { randomCode, randomUuid } from '../engine/ids'
import { EMPTY_PAGE, newestFirst, pageByOffset } from '../engine/paging'
import { resolveGroupBindings } from '../shared/checks'
import { patched } from '../shared/patches'
import { checkPresetDefaultModel, validatePresetText } from '../shared/presetChecks'
import { comparePresets } from '../shared/views'
import type { StoredPreset } from '../state/types'
import { CHECKIN_RANGES, checkReferralInput, isWholeWithin } from './rewards/limits'

/** What the operators decide for all users: invitations, the campaign, the check-in, official presets. */
export function createPoliciesDomain({ state, clock, nowText, write, writeOnce, adminRead }: DemoContext) {
  // May return undefined: its two callers raise different errors for a missing invitation.
  const findInvite = (inviteId: string) => state.adminInvites.find(({ id }) => id === inviteId)

  // Merges into a copy and swaps it in by id; the `invite` passed in keeps its old values.
  function changeInvite(invite: Invite, change: Partial<Invite>): Invite {
    const changed = { ...invite, ...change }
    state.adminInvites = state.adminInvites.map(known => (known.id === invite.id ? changed : known))
    return changed
  }

  function checkinConfigView(): CheckinConfig {
    const today = businessDay(clock.now())
    // The first seven characters of the day are its month: '2026-09-01' gives '2026-09', which the
    // filter below uses as a prefix.
    const month = today.slice(0, 'YYYY-MM'.length)
    // The revision goes out as text, and the update compares it as text. The counts are taken from
    // the stored check-ins on each read, so they are not part of the policy.
    return {
      ...state.checkinPolicy,
      revision: String(state.checkinRevision),
      todayCount: state.checkins.filter(({ day }) => day === today).length,
      monthSpentMicrounits: state.checkins
        .filter(({ day }) => day.startsWith(month))
        .reduce((sum, { amountMicrounits }) => sum + amountMicrounits, 0),
    }
  }

  // The missing owner decides, not the `official` flag stored with the preset.
  const isOfficial = ({ ownerUserId }: StoredPreset) => ownerUserId === null

  // A user's own preset gets the same "not found" as an id that does not exist, so operators can
  // neither edit nor delete it.
  function officialPreset(presetId: string): StoredPreset {
    const preset = state.presets.find(known => known.id === presetId && isOfficial(known))
    if (!preset) throw notFoundError('预设')
    return preset
  }

  return {
    admin: {
      invites: query =>
        adminRead(() => pageByOffset(newestFirst(state.adminInvites), query, 10), { emptyValue: EMPTY_PAGE }),

      createInvite: (input, key) =>
        writeOnce('admin.invite.create', key, input, () => {
          const groupIds = input.modelGroupIds ?? []
          // Done before the invitation is stored, so groups that cannot be resolved leave no
          // half-made one behind.
          const modelGroups = resolveGroupBindings(state, groupIds)
          // A blank label falls back to the default because of `||`, whereas `??` replaces
          // `maxUses` only when it is missing, so a 0 is kept. The code is stored as null and does
          // not appear in later lists.
          const invite: Invite = {
            id: randomUuid(),
            label: input.label?.trim() || '大众邀请码',
            kind: 'general',
            code: null,
            uses: 0,
            maxUses: input.maxUses ?? 1,
            expiresAt: input.expiresAt ?? null,
            disabledAt: null,
            createdAt: nowText(),
            createdBy: { id: demoUser.id, displayName: demoUser.displayName },
            modelGroups,
          }
          state.adminInvites = [invite, ...state.adminInvites]
          // The code of a general invitation is told this once.
          return { ...invite, code: input.code?.trim() || `QC-I-${randomCode(8)}` }
        }),

      setInviteDisabled: (inviteId, disabled) =>
        write(() => {
          const invite = findInvite(inviteId)
          if (!invite) throw notFoundError('邀请码')
          // Looks for another personal invitation by the same creator that is in force. The one
          // being changed is left out, or it would block itself.
          const hasOther = state.adminInvites.some(
            other =>
              other.id !== inviteId &&
              other.kind === 'personal' &&
              other.disabledAt === null &&
              other.createdBy?.id === invite.createdBy?.id,
          )
          // Only enabling a personal invitation can conflict; disabling one, or changing a general
          // one, goes through.
          if (!disabled && invite.kind === 'personal' && hasOther) {
            throw refusal(
              409,
              'PERSONAL_INVITE_CONFLICT',
              '该用户已另有一枚生效中的个人邀请码，这枚不能再启用',
            )
          }
          // Disabling one that is already disabled moves its time to now.
          return changeInvite(invite, { disabledAt: disabled ? nowText() : null })
        }),

      setInviteModelGroups: (inviteId, groupIds) =>
        write(() => {
          const invite = findInvite(inviteId)
          if (!invite) throw refusal(404, 'INVITE_NOT_FOUND', '邀请码不存在')
          return changeInvite(invite, { modelGroups: resolveGroupBindings(state, groupIds) })
        }),

      referralConfig: () => adminRead(() => state.referralConfig),

      updateReferralConfig: (input, key) =>
        writeOnce('admin.referral-config.update', key, input, () => {
          // The caps left out of the input stay as they were, but the share text is turned into ''
          // when absent, so saving without it clears it. A throw from the check comes before the
          // assignment and leaves the old object in place.
          state.referralConfig = patched(state.referralConfig, {
            ...checkReferralInput(input),
            shareText: input.shareText?.trim() ?? '',
          })
          return state.referralConfig
        }),

      checkinConfig: () => adminRead(checkinConfigView),

      updateCheckinConfig: input =>
        write(() => {
          const { expectedRevision } = input
          // A missing revision (428) is told apart from an outdated one (409).
          if (typeof expectedRevision !== 'string' || expectedRevision === '') {
            throw refusal(428, 'CHECKIN_REVISION_REQUIRED', '请重新读取签到配置后保存')
          }
          // With revision 1 stored, two operators may both have read '1'. The first save raises it
          // to 2, and the second, still sending '1', is refused and must read again.
          if (expectedRevision !== String(state.checkinRevision)) {
            throw refusal(409, 'CHECKIN_CONFIG_CONFLICT', '签到设置已被更新，请重新读取后保存')
          }
          // Fields left out are skipped. The first one out of range, in the order of
          // `CHECKIN_RANGES`, gives the message, and nothing has been changed by then.
          for (const { field, min, max, label } of CHECKIN_RANGES) {
            if (input[field] !== undefined && !isWholeWithin(input[field], min, max)) {
              throw refusal(400, 'CHECKIN_CONFIG_INVALID', `${label}需为 ${min}–${max} 的整数`)
            }
          }
          // The fields are named one by one so that `expectedRevision` does not end up in the
          // policy.
          state.checkinPolicy = patched(state.checkinPolicy, {
            enabled: input.enabled,
            dailyMicrounits: input.dailyMicrounits,
            day7Multiplier: input.day7Multiplier,
            budgetMonthlyMicrounits: input.budgetMonthlyMicrounits,
            perIpDailyCap: input.perIpDailyCap,
          })
          // Raised after each accepted save, even one that changes no value, and before the view
          // is built, so the answer carries the revision needed for the next save.
          state.checkinRevision += 1
          return checkinConfigView()
        }),

      // Sorting is done on the array that `filter` makes, so the stored order is not disturbed.
      presets: kind =>
        adminRead(
          () =>
            state.presets
              .filter(preset => isOfficial(preset) && (!kind || preset.kind === kind))
              .sort(comparePresets),
          { emptyValue: [] },
        ),

      createPreset: (input, key) =>
        writeOnce('admin.preset.create', key, input, () => {
          // The model is checked before the text, so with both wrong the caller hears about the
          // model.
          checkPresetDefaultModel(state, input.defaultModel)
          const text = validatePresetText(input.kind, input)
          const defaultModel = input.defaultModel ?? null
          const now = nowText()
          // The checked text is spread in rather than the raw input, so a name sent as ' 起名 ' is
          // stored without its spaces. Both model fields hold the same value, and the null owner
          // is what makes the preset official.
          const preset: StoredPreset = {
            id: randomUuid(),
            kind: input.kind,
            ...text,
            defaultModel,
            defaultModelId: defaultModel,
            official: true,
            sortOrder: input.sortOrder ?? 0,
            status: input.status ?? 'published',
            ownerUserId: null,
            createdAt: now,
            updatedAt: now,
          }
          state.presets = [...state.presets, preset]
          return preset
        }),

      updatePreset: (presetId, patch) =>
        write(() => {
          const stored = officialPreset(presetId)
          const { name, intro, body, defaultModel, sortOrder, status } = patch
          // Only these fields can be changed; a kind or owner in the patch is ignored. An
          // undefined field keeps the stored value, while null is written, so `intro: null` clears
          // the intro. The model id follows the model.
          const next = patched(stored, {
            name,
            intro,
            body,
            defaultModel,
            defaultModelId: defaultModel,
            sortOrder,
            status,
          })
          // The merged preset is checked, not the patch, so a new name is validated together with
          // the stored body. The result is swapped in only after both checks pass.
          checkPresetDefaultModel(state, next.defaultModel)
          const preset = { ...next, ...validatePresetText(stored.kind, next), updatedAt: nowText() }
          state.presets = state.presets.map(known => (known === stored ? preset : known))
          return preset
        }),

      deletePreset: presetId =>
        write(() => {
          // Throws for a missing preset and for one owned by a user, so the filter below removes
          // official ones only.
          const preset = officialPreset(presetId)
          state.presets = state.presets.filter(known => known !== preset)
        }),
    },
  } satisfies ApiPart
}
