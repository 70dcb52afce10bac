import { KeyRound, ReceiptText, Trophy, UserRoundPlus, Wallet } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { routeHref } from '../../shell/kit/routing/route'
import { RowButton, RowLink, Rows, SpotlightDot, TermHint } from '../../shell/kit/ui'
import type { MeSheet } from './MeSheets'

const FROM_HERE = { from: 'me' }

export function CommonEntries({ onShow }: { readonly onShow: (sheet: MeSheet) => void }) {
  const { t } = useI18n()
  return (
    <section aria-label={t('常用入口')}>
      <Rows>
        <RowLink
          className="me2-row"
          icon={<Wallet size={19} className="qc-icon" />}
          href={routeHref('/wallet', FROM_HERE)}
        >
          {t('钱包与充值')}
        </RowLink>
        <RowLink icon={<ReceiptText size={19} className="qc-icon" />} href={routeHref('/usage', FROM_HERE)}>
          {t('用量明细')}
        </RowLink>
        <RowLink icon={<KeyRound size={19} className="qc-icon" />} href={routeHref('/keys', FROM_HERE)}>
          {t('API Key')}
          <SpotlightDot feature="apikeys-redesign" />
          <TermHint
            text={t(
              '访问密钥：在 Cherry Studio、Chatbox 等第三方软件里填入密钥和接入地址，就能用这里的余额调用模型。只在 App 里聊天则用不到。',
            )}
          />
        </RowLink>
        <RowButton icon={<UserRoundPlus size={19} className="qc-icon" />} onClick={() => onShow('invite')}>
          {t('邀请朋友')}
        </RowButton>
        <RowLink icon={<Trophy size={19} className="qc-icon" />} href={routeHref('/leaderboard')}>
          {t('模型榜单')}
          <TermHint
            text={t(
              'AI 行业排行榜:第三方评测机构对各家大模型的智能、编程、价格、速度打分,帮你了解行业格局。数据仅供参考,与栖川在售模型无关。',
            )}
          />
        </RowLink>
      </Rows>
    </section>
  )
}
