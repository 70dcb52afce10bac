import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton, Checkbox, DateInput, Field } from '../../../shell/kit/ui'
import { dueAtFrom, isMine } from './erasureRules'
import { type HandlingProps, STEP_DONE } from './handlingForm'

/** Takes a request on, also from somebody else, or moves its date. */
export function ClaimStep({
  request,
  desk,
  form: { due, takenFrom },
  onChange,
  userId,
}: HandlingProps & { readonly userId: string }) {
  const { t } = useI18n()
  const { admin } = useApi()
  const isOwn = isMine(request, userId)
  const { ownerUserId } = request
  const isOthers = ownerUserId !== null && !isOwn
  const isTakeover = isOthers && takenFrom === ownerUserId

  const claim = () => {
    const dueAt = dueAtFrom(due, Date.now())
    if (!dueAt) return desk.setError(t('处理目标日期需在未来30天内'))
    desk.handle({
      request,
      send: () => admin.claimAccountErasure(request.id, { dueAt, ...(isTakeover && { takeover: true }) }),
      onDone: () => onChange(STEP_DONE),
    })
  }

  return (
    <>
      <Field label={t('处理目标日期')}>
        <DateInput
          time
          small
          value={due}
          disabled={desk.isBusy}
          onChange={value => onChange({ due: value })}
        />
      </Field>
      {isOthers && (
        <Checkbox
          checked={isTakeover}
          disabled={desk.isBusy}
          onChange={checked => onChange({ takenFrom: checked ? ownerUserId : '' })}
        >
          {t('确认接替当前负责人')}
        </Checkbox>
      )}
      <BusyButton
        small
        variant={isOwn ? 'plain' : 'primary'}
        busy={desk.isBusy}
        disabled={desk.isOutdated || (isOthers && !isTakeover)}
        onClick={claim}
      >
        {t(isOwn ? '更新处理日期' : '领取申请')}
      </BusyButton>
    </>
  )
}
