import type { ApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatMoney } from '../../shell/kit/format'
import { Banner, Button } from '../../shell/kit/ui'
import { LowBalanceBanner } from '../shared/LowBalanceBanner'
import { mayRetry } from '../shared/outcomes'
import { hasAnySlotJob, hasSlotJob } from '../shared/slotJobs'
import { useRefusal } from '../shared/useRefusal'
import { maskedOverflow, promptLimit } from './imageOrder'
import { REFERENCE_PURPOSES } from './ReferenceGroup'
import type { ImageStudio } from './useImageStudio'

/** Why nothing can be generated now, and how the last generation ended. */
export function GenerateNotices({ studio }: { studio: ImageStudio }) {
  const { t } = useI18n()
  const { run, cost, wallet, state, awaited, isGenerating } = studio
  const refusal = useRefusal(run.phase === 'poor' ? run.error : null, wallet)
  const isIdle = run.phase === 'idle'
  const isInBackground = run.phase === 'left' || (isIdle && awaited?.isDoubtful === false)
  return (
    <>
      <LowBalanceBanner
        from="images"
        refusal={refusal?.message ?? null}
        warning={t('余额不足：本次 {n} 张约需 {cost}，当前可用 {available}', {
          n: state.count,
          cost: formatMoney(cost),
          available: formatMoney(wallet?.availableMicrounits ?? 0),
        })}
        cost={cost}
        wallet={wallet}
      />
      {isInBackground && <Banner>{t('已转入后台继续出图：完成后会自动出现在下方，也会收到通知')}</Banner>}
      {run.phase === 'refused' && (
        <FailureBanner studio={studio} consequence="本次未扣费" error={run.error} />
      )}
      {run.phase === 'unconfirmed' && (
        <FailureBanner studio={studio} consequence={UNCONFIRMED} error={run.error} />
      )}
      {isIdle && awaited?.isDoubtful && <FailureBanner studio={studio} consequence={UNCONFIRMED} />}
      {!isGenerating && <FormNotice studio={studio} />}
    </>
  )
}

const UNCONFIRMED = '结果未确认：若其实已出图，会自动出现在下方；有无扣费以账单为准'

interface FailureBannerProps {
  readonly studio: ImageStudio
  /** What it means for the user's money. A text key. */
  readonly consequence: string
  /** Of an earlier visit it is no longer known. */
  readonly error?: ApiError
}

function FailureBanner({ studio, consequence, error }: FailureBannerProps) {
  const { t } = useI18n()
  const isRepeatable = error ? mayRetry(error) : studio.isAsSent()
  const retry = isRepeatable && (
    <Button small variant="ghost" disabled={!studio.isReady} onClick={studio.generate}>
      {t('重试')}
    </Button>
  )
  return (
    <Banner tone="danger" action={retry}>
      {error && (
        <>
          {error.message}
          <br />
        </>
      )}
      {t(consequence)}
    </Banner>
  )
}

/** What the form still lacks. */
function FormNotice({ studio: { state } }: { studio: ImageStudio }) {
  const { t } = useI18n()
  const { slotJobs, edit, prompt } = state
  const over = maskedOverflow(state)
  if (hasAnySlotJob(slotJobs)) {
    const busySlots = REFERENCE_PURPOSES.filter(({ purpose }) => hasSlotJob(slotJobs, purpose))
    const names = busySlots.map(({ label }) => `「${t(label)}」`).join(t('、'))
    return (
      <Banner tone="warn">
        {t('{names}还在压缩，通常一两秒。压完才能点「生成」——现在提交，这张图不会跟着发出去，钱却照扣。', {
          names,
        })}
      </Banner>
    )
  }
  if (edit && prompt.trim() === '') {
    return <Banner>{t('说一句要怎么改才能生成，例如「帽子换成蓝色」。')}</Banner>
  }
  if (over === 0) return null
  return (
    <Banner tone="warn">
      {t('圈选改图会自动附带一段区域说明，描述最多 {max} 字，现在超出 {over} 字，删掉一些才能生成。', {
        max: promptLimit(state),
        over,
      })}
    </Banner>
  )
}
