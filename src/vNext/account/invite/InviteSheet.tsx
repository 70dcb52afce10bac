import { Download, Share2 } from 'lucide-react'
import { useMemo, useState } from 'react'
import type { MyInvite } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { useBackOnline } from '../../shell/kit/data/useBackOnline'
import { useCachedResource } from '../../shell/kit/data/useCachedResource'
import { copyToClipboard } from '../../shell/kit/device/clipboard'
import { saveOrShareFile } from '../../shell/kit/device/saveOrShareFile'
import { reportSave } from '../../shell/kit/device/saveOutcome'
import { formatDate, NO_VALUE } from '../../shell/kit/format'
import { BusyButton, Button, CacheStatus, Sheet, Skeleton, useToast } from '../../shell/kit/ui'
import { WhyUsSheet } from '../signin/WhyUsSheet'
import './invite.css'
import { buildInviteLink, urlHost } from './inviteLink'
import { cardNote, inviteText, rewardText } from './inviteTexts'
import { encodeQr, type QrModules, qrSvgPath } from './qr/encodeQr'
import { renderInviteShareCard } from './shareCard'

interface InviteSheetProps {
  readonly open: boolean
  readonly onClose: () => void
}

/** The user's own invitation: code, QR code, and words to send to friends. */
export function InviteSheet({ open, onClose }: InviteSheetProps) {
  const { t } = useI18n()
  const [showsWhyUs, setShowsWhyUs] = useState(false)
  return (
    <>
      <Sheet
        open={open}
        onClose={onClose}
        title={t('邀请朋友')}
        footnote={t('朋友用你的专属码注册后，会出现在下方名单里')}
      >
        <Invitation onWhyUs={() => setShowsWhyUs(true)} />
      </Sheet>
      <WhyUsSheet open={showsWhyUs} onClose={() => setShowsWhyUs(false)} />
    </>
  )
}

function Invitation({ onWhyUs }: { onWhyUs: () => void }) {
  const { t } = useI18n()
  const api = useApi()
  const state = useCachedResource('me.invite', () => api.invites.mine(), [api])
  const { data: invite } = state
  const appMeta = useCachedResource('app.meta', () => api.meta.appMeta(), [api]).data
  const isComing = !invite && state.status === 'loading'
  useBackOnline(() => !invite && state.reload())
  const text = inviteText(invite, appMeta?.downloadUrl)
  const reward = rewardText(invite?.activity)

  return (
    <div className="qc-stack">
      <CacheStatus state={state} onRetry={state.refresh} />
      <div className="qc-invite-lead">
        <p>{t('这是你的专属邀请码，把它分享给朋友：')}</p>
        {reward && <p className="qc-hint">{reward}</p>}
      </div>
      {isComing && <Skeleton height={92} radius="var(--radius-console)" />}
      {invite && <Ticket invite={invite} />}
      {!invite && !isComing && (
        <div className="qc-invite-missing" role="alert">
          <p className="qc-hint is-warn">{t('邀请码暂时获取不到，可以先分享下载链接。')}</p>
          <Button variant="ghost" small onClick={state.reload}>
            {t('重试')}
          </Button>
        </div>
      )}
      {invite && <InviteQr invite={invite} link={buildInviteLink(text, invite.code)} />}
      {/* Until the code is there, nobody should send an invitation without it. */}
      {isComing ? (
        <Skeleton height={132} radius="var(--radius-control)" />
      ) : (
        <>
          <section className="qc-quote" aria-label={t('邀请信息预览')}>
            {text}
          </section>
          <SendButtons text={text} />
        </>
      )}
      <Button variant="text" small className="qc-invite-why" onClick={onWhyUs}>
        {t('朋友问「为什么不用免费的」？点这里 ›')}
      </Button>
      {invite && invite.invitees.length > 0 && <Invitees invitees={invite.invitees} />}
    </div>
  )
}

function Ticket({ invite: { code, uses, maxUses } }: { invite: MyInvite }) {
  const { t } = useI18n()
  return (
    <section className="qc-ticket" aria-label={t('我的邀请码')}>
      <code>{code}</code>
      <span>{t('已邀请 {n} 人 · 名额还剩 {left}', { n: uses, left: Math.max(0, maxUses - uses) })}</span>
    </section>
  )
}

function InviteQr({ invite, link }: { invite: MyInvite; link: string | null }) {
  const { t } = useI18n()
  const toast = useToast()
  const matrix = useMemo(() => (link === null ? null : encodeQr(link)), [link])
  const saveCard = useAction({
    send: async (card: { matrix: QrModules; link: string }) => {
      const { code, activity } = invite
      const picture = renderInviteShareCard({
        matrix: card.matrix,
        code,
        note: cardNote(activity),
        host: urlHost(card.link),
      })
      const fileName = `栖川邀请码-${code.replace(/[^\w-]/g, '')}.png`
      const save = picture.then(blob => saveOrShareFile(blob, fileName))
      await reportSave(toast, save, t('二维码保存失败，请重试'))
    },
  })
  if (link === null || matrix === null) return null

  const span = matrix.length + 8
  return (
    <div className="qc-invite-qr">
      <svg className="qc-qr" viewBox={`-4 -4 ${span} ${span}`} role="img" aria-label={t('我的邀请二维码')}>
        <path d={qrSvgPath(matrix)} />
      </svg>
      <p className="qc-hint">{t('让朋友扫这张码，落地就是新手引导页，邀请码已替他填好')}</p>
      <BusyButton
        small
        busy={saveCard.busy}
        busyText={t('保存中…')}
        onClick={() => saveCard.run({ matrix, link })}
      >
        <Download size={15} className="qc-icon" />
        {t('保存二维码')}
      </BusyButton>
    </div>
  )
}

function SendButtons({ text }: { text: string }) {
  const { t } = useI18n()
  const toast = useToast()
  const copy = async () => {
    toast(t((await copyToClipboard(text)) ? '已复制邀请信息' : '复制失败，请手动复制下方内容'))
  }
  const share = () => {
    // The user may have thought better of it.
    void navigator.share({ text }).catch(() => {})
  }
  return (
    <div className="qc-invite-do">
      <Button variant="primary" onClick={copy}>
        {t('复制邀请信息')}
      </Button>
      {typeof navigator.share === 'function' && (
        <Button onClick={share}>
          <Share2 size={17} className="qc-icon" />
          {t('分享')}
        </Button>
      )}
    </div>
  )
}

function Invitees({ invitees }: Pick<MyInvite, 'invitees'>) {
  const { t } = useI18n()
  return (
    <section>
      <h3 className="qc-section-title">{t('我邀请的人（{n}）', { n: invitees.length })}</h3>
      <ul className="qc-invitees">
        {invitees.map(({ displayName, joinedAt }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two friends may share a name and a moment
          <li key={index}>
            <span className="qc-ellipsis">{displayName || NO_VALUE}</span>
            <time dateTime={joinedAt}>{formatDate(joinedAt)}</time>
          </li>
        ))}
      </ul>
    </section>
  )
}
