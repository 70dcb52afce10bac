import { useRef } from 'react'
import type { AdminRoleCard } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { onlyReading } from '../../../../shell/kit/data/doubt'
import { useAction } from '../../../../shell/kit/data/useAction'
import { compressImageToDataUrl } from '../../../../shell/kit/device/compressImage'
import { BusyButton, useToast } from '../../../../shell/kit/ui'

type Work =
  | { readonly kind: 'avatar' | 'portrait'; readonly file: File }
  /** `voice` is empty for none. */
  | { readonly kind: 'greeting'; readonly voice: string }

interface CardMediaProps {
  readonly card: AdminRoleCard
  /** Made a moment ago: its pictures come next, below a long form. */
  readonly isNew: boolean
  /** Chosen in the form; empty for none. */
  readonly voiceId: string
  /** There is something to say. */
  readonly hasOpening: boolean
  readonly onChanged: (card: AdminRoleCard) => void
}

function reveal(section: HTMLElement | null): void {
  section?.scrollIntoView?.({ block: 'nearest' })
}

/** The pictures of a card, and the voice that greets. One at a time. */
export function CardMedia({ card, isNew, voiceId, hasOpening, onChanged }: CardMediaProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const work = useAction({
    send: async (work: Work) => {
      const changed = await (work.kind === 'greeting'
        ? admin.generateRoleplayGreetingAudio(card.id, work.voice || undefined)
        : admin.uploadRoleplayMedia(card.id, work.kind, await onlyReading(compressImageToDataUrl(work.file))))
      // Also to those who have closed the editor meanwhile.
      toast(t(work.kind === 'greeting' ? '开场白语音已生成' : '已上传'))
      return changed
    },
    targetOf: ({ kind }) => kind,
    onDone: onChanged,
  })
  const picture = (kind: 'avatar' | 'portrait', label: string) => (
    <PictureButton
      label={t(label)}
      busy={work.busyTarget === kind}
      disabled={work.busy}
      onPick={file => work.run({ kind, file })}
    />
  )

  return (
    <section ref={isNew ? reveal : undefined} className="qc-admin-set qc-rp-media">
      <h3>{t('资产（先创建后补；缺资产也能上架，卡面用首字占位）')}</h3>
      <div>
        {picture('avatar', card.avatarMime ? '换头像' : '传头像')}
        {card.type === 'character' && picture('portrait', card.portraitMime ? '换立绘' : '传立绘')}
        <BusyButton
          small
          busy={work.busyTarget === 'greeting'}
          disabled={work.busy || !hasOpening}
          onClick={() => work.run({ kind: 'greeting', voice: voiceId })}
        >
          {t(card.greetingAudioMime ? '重生成开场白语音' : '生成开场白语音')}
        </BusyButton>
      </div>
      <p className="qc-hint">
        {t('立绘：去「文生图」页生成后回来上传（不重复建一条生图计费线）；语音走 IndexTTS-2，一条约几厘钱。')}
      </p>
    </section>
  )
}

interface PictureButtonProps {
  readonly label: string
  readonly busy: boolean
  readonly disabled: boolean
  readonly onPick: (file: File) => void
}

function PictureButton({ label, busy, disabled, onPick }: PictureButtonProps) {
  const input = useRef<HTMLInputElement>(null)
  return (
    <>
      <BusyButton small busy={busy} disabled={disabled} onClick={() => input.current?.click()}>
        {label}
      </BusyButton>
      <input
        ref={input}
        type="file"
        hidden
        accept="image/*"
        aria-label={label}
        onChange={({ target }) => {
          const [file] = target.files ?? []
          // Emptied, so that the same file can be picked again.
          target.value = ''
          if (file) onPick(file)
        }}
      />
    </>
  )
}
