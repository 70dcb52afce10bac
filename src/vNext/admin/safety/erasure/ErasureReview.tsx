import type { ErasurePolicy } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Banner, BusyButton, Button, Field, TextArea, TextInput } from '../../../shell/kit/ui'
import { isConfirmed, MAX_NOTE, noteLength } from './erasureRules'
import { type HandlingProps, STEP_DONE } from './handlingForm'

/** What will be gone and what will stay, above the one button that cannot be taken back. */
export function ErasureReview({
  request,
  desk,
  form: { confirmationId, note },
  onChange,
  policy,
}: HandlingProps & { readonly policy: ErasurePolicy }) {
  const { t } = useI18n()
  const { admin } = useApi()
  const { isBusy } = desk
  const { id } = request

  const execute = () => {
    if (!isConfirmed(id, confirmationId, note)) {
      return desk.setError(t('请确认申请编号并填写4–500字处理说明'))
    }
    desk.handle({
      request,
      send: () => admin.executeAccountErasure(id, { confirmationId, note: note.trim() }),
      onDone: () => onChange(STEP_DONE),
    })
  }

  return (
    <div className="qc-erasures-review">
      <Scope title={t('将删除')} texts={policy.deleted} />
      <Scope title={t('仍会保留')} texts={policy.retained} />
      <p>{t(policy.notice)}</p>
      <Banner tone="warn">{t('执行后账号将停用，全部文件清理成功后才标记完成。此操作无法撤销。')}</Banner>
      <Field label={t('输入完整申请编号确认')}>
        <TextInput
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          value={confirmationId}
          disabled={isBusy}
          onChange={value => onChange({ confirmationId: value })}
        />
      </Field>
      <Field label={t('处理说明（4–500字）')} count={[noteLength(note), MAX_NOTE]}>
        <TextArea value={note} disabled={isBusy} onChange={value => onChange({ note: value })} />
      </Field>
      <footer>
        <Button disabled={isBusy} onClick={() => onChange({ isReviewing: false })}>
          {t('返回核对')}
        </Button>
        <BusyButton
          variant="danger"
          busy={isBusy}
          busyText={t('正在清理…')}
          disabled={desk.isOutdated || !isConfirmed(id, confirmationId, note)}
          onClick={execute}
        >
          {t('确认执行注销')}
        </BusyButton>
      </footer>
    </div>
  )
}

function Scope({ title, texts }: { readonly title: string; readonly texts: readonly string[] }) {
  const { t } = useI18n()
  return (
    <section>
      <h3>{title}</h3>
      <ul>
        {texts.map(text => (
          <li key={text}>{t(text)}</li>
        ))}
      </ul>
    </section>
  )
}
