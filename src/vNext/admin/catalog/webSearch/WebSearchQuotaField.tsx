/*
 * Shows the remaining searches of one provider and, where no official figure is at hand, a form
 * for typing the count in. The quota list decides the view: no quota gives a skeleton or a load
 * error, an official one gives a read-only figure, anything else gives the form. Saving and
 * clearing run through `entry`, which writes the answer back into the same quota list, and that
 * brings the new figure here. The reload buttons fetch the whole list, not just the provider on
 * show.
 */
import { RefreshCw } from 'lucide-react'
import type { WebSearchQuota } from '../../../core/api/types'
import { toApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { BusyButton, Button, FieldError, Form, Skeleton, TextInput } from '../../../shell/kit/ui'
import { searchProviderName } from './searchProviders'
import { isLow, officialFacts } from './searchQuota'
import type { QuotaEntryState } from './useQuotaEntry'
import type { SearchQuotasState } from './useSearchQuotas'

/**
 * `entry` has to be built on the same `quotas` state that is passed beside it. With two separate
 * states, a saved count would land in a list that this field does not read.
 */
interface WebSearchQuotaFieldProps {
  readonly quotas: SearchQuotasState
  readonly entry: QuotaEntryState
}

/** What is left at the provider on show: as it reports it, or as somebody has copied it from its console. */
export function WebSearchQuotaField({ quotas, entry }: WebSearchQuotaFieldProps) {
  const { t } = useI18n()
  const { read, quotaOf } = quotas
  // Looked up by the provider of the entry, so the figure and the typed text belong together.
  const quota = quotaOf(entry.provider)
  if (!quota) {
    // A failed read is reported only when there is no quota to show; with one at hand, the figure
    // stays on screen.
    if (read.status !== 'error') return <Skeleton height={72} radius={10} />
    const reason = toApiError(read.error).message
    return <ReadFault text={t('剩余次数加载失败：{reason}', { reason })} quotas={quotas} />
  }
  // Both conditions count: a quota marked official but without its official data falls through to
  // the form.
  return quota.kind === 'official' && quota.official ? (
    <OfficialQuota quota={quota} official={quota.official} quotas={quotas} />
  ) : (
    <TypedQuota quota={quota} quotas={quotas} entry={entry} />
  )
}

/**
 * `official` is passed on its own, already checked, so that the component need not deal with its
 * absence.
 */
interface OfficialQuotaProps {
  readonly quota: WebSearchQuota
  readonly official: NonNullable<WebSearchQuota['official']>
  readonly quotas: SearchQuotasState
}

/**
 * A `remaining` of null means that no limit was given, and is not marked as low. Of real counts,
 * 50 is marked and 51 is not.
 */
function OfficialQuota({ quota: { remaining }, official, quotas }: OfficialQuotaProps) {
  const { t } = useI18n()
  return (
    <>
      <div className="qc-search-left">
        <b className={isLow(remaining) ? 'is-low' : undefined}>
          {remaining === null ? t('官方未给出上限') : t('剩余 {n} 次', { n: remaining })}
        </b>
        <span>{officialFacts(official)}</span>
        <ReloadButton quotas={quotas} label="刷新" />
      </div>
      <p className="qc-hint">{t('数字来自 Tavily 官方用量接口，按当前计费周期计算，不用手动录入。')}</p>
    </>
  )
}

interface TypedQuotaProps extends WebSearchQuotaFieldProps {
  readonly quota: WebSearchQuota
}

function TypedQuota({ quota, quotas, entry }: TypedQuotaProps) {
  const { t } = useI18n()
  // An official query can fail although the list itself has loaded. The error then stands above
  // the form, and a count can still be typed in.
  const { supportsOfficial, officialError, remaining } = quota
  // Null unless the quota is of the manual kind. This one value switches the figure, the
  // placeholder, the button text, the clear button and the hint together. In the manual view a
  // missing remainder is shown as 0 and therefore marked as low, unlike null in the official view.
  const manual = quota.kind === 'manual' ? quota.manual : null
  const name = searchProviderName(quota.provider)
  return (
    <>
      {supportsOfficial && officialError && (
        <ReadFault text={t('官方余量查询失败：{reason}', { reason: officialError })} quotas={quotas} />
      )}
      {manual && (
        <div className="qc-search-left">
          <b className={isLow(remaining ?? 0) ? 'is-low' : undefined}>
            {t('剩余约 {n} 次', { n: remaining ?? 0 })}
          </b>
          <span>
            {t('{time} 录入 {entered} 次，之后成功调用 {used} 次', {
              time: formatDateTime(manual.enteredAt),
              entered: manual.entered,
              used: manual.usedSince,
            })}
          </span>
        </div>
      )}
      <Form className="qc-search-entry" onSubmit={entry.save}>
        <TextInput
          small
          inputMode="numeric"
          autoComplete="off"
          aria-label={t('剩余次数')}
          value={entry.text}
          placeholder={manual ? t('输入新的剩余次数以更新') : t('填 {name} 控制台显示的剩余次数', { name })}
          invalid={entry.fault !== null}
          readOnly={entry.isBusy}
          onChange={entry.type}
        />
        {/* No submit button: a disabled one would keep Enter from saying what is wrong. */}
        <BusyButton
          small
          variant="primary"
          busy={entry.isBusy}
          disabled={entry.text.trim() === ''}
          onClick={entry.save}
        >
          {t(manual ? '更新录入' : '保存剩余次数')}
        </BusyButton>
        {manual && (
          <Button small variant="ghost" disabled={entry.isBusy} onClick={entry.clear}>
            {t('清除录入')}
          </Button>
        )}
      </Form>
      {entry.fault && <FieldError>{entry.fault}</FieldError>}
      <p className="qc-hint">
        {manual
          ? t('失败的调用不扣次数；这是估算值，以 {name} 控制台为准。重新录入会把递减起点重置到现在。', {
              name,
            })
          : supportsOfficial
            ? t('官方接口查不到时，可以先手动录入剩余次数顶着：录入后按成功调用自动递减。')
            : t(
                '{name} 官方没有余量查询接口：把控制台里显示的剩余次数填进来，之后每次成功的联网查询自动减一。',
                { name },
              )}
      </p>
    </>
  )
}

/**
 * Serves two failures: the list that did not load, and an official query that failed inside a
 * loaded list. Retrying is the same for both, as it reloads the list.
 */
function ReadFault({ text, quotas }: { readonly text: string; readonly quotas: SearchQuotasState }) {
  return (
    <div className="qc-search-left" role="alert">
      <span className="is-low">{text}</span>
      <ReloadButton quotas={quotas} label="重试" />
    </div>
  )
}

interface ReloadButtonProps {
  readonly quotas: SearchQuotasState
  /** A text key. */
  readonly label: string
}

/**
 * Turns busy on any load of the list, whoever started it. The label is translated here, so callers
 * pass the key and not a finished text.
 */
function ReloadButton({ quotas: { read, isLoading }, label }: ReloadButtonProps) {
  const { t } = useI18n()
  return (
    <BusyButton small variant="ghost" busy={isLoading} onClick={read.reload}>
      <RefreshCw size={14} className="qc-icon" />
      {t(label)}
    </BusyButton>
  )
}
