import { useRef, useState } from 'react'
import type { OwnerRoleCard } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { onlyReading } from '../../shell/kit/data/doubt'
import { useAction } from '../../shell/kit/data/useAction'
import { compressImageToDataUrl } from '../../shell/kit/device/compressImage'
import { Button, Chip, Spinner, useToast } from '../../shell/kit/ui'
import { ScriptCoverArt } from '../tavern/ScriptCover'
import { LONG_TOAST_MS } from './editors'
import { FilePicker } from './FilePicker'
import { coverFindings, publishStateOf } from './publishState'

interface OwnScriptRowProps {
  readonly hidden: boolean
  readonly script: OwnerRoleCard
  /** A newer reading of it is on its way. */
  readonly isLoading: boolean
  readonly canPublish: boolean
  readonly onOpen: (cardId: string) => void
  readonly onEdit: (script: OwnerRoleCard) => void
  readonly onLore: (script: OwnerRoleCard) => void
  readonly onRemove: (script: OwnerRoleCard) => void
  readonly onChanged: () => void
}

/** Something done to the script, with what is said afterwards. */
interface Step {
  readonly send: () => Promise<{ readonly text: string; readonly ms?: number }>
  /** A failure that takes longer to read. */
  readonly failureMs?: number
}

export function OwnScriptRow({
  hidden,
  script,
  isLoading,
  canPublish,
  onOpen,
  onEdit,
  onLore,
  onRemove,
  onChanged,
}: OwnScriptRowProps) {
  const { t } = useI18n()
  const { id, name, status, portraitUrl, publishRequest } = script
  const { label, tone } = publishStateOf(script)
  const findings = coverFindings(script)
  const cover = useRef<HTMLInputElement>(null)
  const steps = useScriptSteps(script, isLoading, onChanged)
  const isPending = publishRequest?.status === 'pending'
  const canRequest = canPublish && status !== 'published' && !isPending

  return (
    <article className="own-script" hidden={hidden}>
      <button type="button" onClick={() => onOpen(id)}>
        <ScriptCoverArt script={script} className="is-mini" />
        <span>
          <b>{name}</b>
          <Chip tone={tone}>{t(label)}</Chip>
        </span>
      </button>
      {publishRequest?.status === 'rejected' && publishRequest.note && (
        <p>{t('驳回理由：{note}', { note: publishRequest.note })}</p>
      )}
      {findings && <p>{t('封面机审留痕：{list}，上架时会重点核对', { list: findings })}</p>}
      <div className="own-actions" aria-busy={steps.busy || undefined}>
        <Button variant="text" small onClick={() => onEdit(script)}>
          {t('编辑')}
        </Button>
        <Button variant="text" small onClick={() => onLore(script)}>
          {t('世界书')}
        </Button>
        <Button variant="text" small disabled={steps.busy} onClick={() => cover.current?.click()}>
          {t(portraitUrl ? '换封面' : '加封面')}
        </Button>
        {portraitUrl && (
          <Button variant="text" small disabled={steps.busy} onClick={steps.removeCover}>
            {t('去掉封面')}
          </Button>
        )}
        {canRequest && (
          <Button variant="text" small disabled={steps.busy} onClick={steps.requestPublish}>
            {t('申请上架')}
          </Button>
        )}
        {isPending && (
          <Button
            variant="text"
            small
            disabled={steps.busy}
            onClick={() => steps.withdraw(publishRequest.id)}
          >
            {t('撤回申请')}
          </Button>
        )}
        <Button variant="text-danger" small disabled={steps.busy} onClick={() => onRemove(script)}>
          {t('删除')}
        </Button>
        {steps.busy && <Spinner size={14} />}
      </div>
      <FilePicker input={cover} label={t('换封面')} accept="image/*" onPick={steps.changeCover} />
    </article>
  )
}

/** A script that is gone, or a request that was handled or made elsewhere. */
const OUTDATED: readonly unknown[] = [404, 409]

/** One thing at a time for each script; the others are not held up by it. */
function useScriptSteps(script: OwnerRoleCard, isLoading: boolean, onChanged: () => void) {
  const { id } = script
  const { t } = useI18n()
  const { roleplay } = useApi()
  const toast = useToast()
  // As it was before the last step: what it offers then is out of date.
  const [outdated, setOutdated] = useState<OwnerRoleCard | null>(null)
  const { run, busy } = useAction({
    send: (step: Step) => step.send(),
    onDone: ({ text, ms }) => {
      toast(text, ms)
      setOutdated(script)
      onChanged()
    },
    onFail: ({ message, status }, { failureMs }) => {
      toast(message, failureMs)
      if (OUTDATED.includes(status)) onChanged()
      return true
    },
    isRepeatable: true,
  })

  return {
    busy: busy || (isLoading && outdated === script),
    changeCover: (file: File) =>
      run({
        send: async () => {
          const picture = await onlyReading(compressImageToDataUrl(file))
          const { reviewAction } = await roleplay.uploadMedia(id, 'portrait', picture)
          return reviewAction === 'flag'
            ? { text: t('封面已收下，上架时会一并复核'), ms: LONG_TOAST_MS }
            : { text: t('封面已更新') }
        },
        failureMs: LONG_TOAST_MS,
      }),
    removeCover: () =>
      run({
        send: async () => {
          await roleplay.removeMedia(id, 'portrait')
          return { text: t('封面已去掉，改用题材封面') }
        },
      }),
    requestPublish: () =>
      run({
        send: async () => {
          await roleplay.requestPublish(id)
          return { text: t('已提交，等平台复核') }
        },
      }),
    withdraw: (requestId: string) =>
      run({
        send: async () => {
          await roleplay.withdrawPublish(requestId)
          return { text: t('已撤回') }
        },
      }),
  }
}
