import { useI18n } from '../../core/i18n/LanguageProvider'
import { Sheet } from '../../shell/kit/ui'
import './signin.css'

const WHY_US_ROWS = [
  { them: '高峰期「服务器繁忙，请稍后再试」', us: '开发者通道直连，不跟免费用户抢线' },
  { them: '免费版给你缩水的小模型', us: '满血版本，参数一个不少' },
  { them: '这家一个 app、那家一个 app，手机装了一排', us: '一个栖川，模型随手切换' },
  { them: '开屏广告、信息流、小说推送越来越重', us: '只有对话，别的什么都没有' },
  { them: '「免费」的代价藏在用户协议里', us: '价格写在每一条账单里' },
  { them: '人人都能注册', us: '邀请制，圈子干净' },
] as const

export function WhyUsSheet({ open, onClose }: { open: boolean; onClose: () => void }) {
  const { t } = useI18n()
  return (
    <Sheet open={open} onClose={onClose} title={t('为什么选栖川')}>
      <p className="qc-hint">{t('免费的 AI，你在替它排队；栖川里，模型在等你。')}</p>
      <ul className="qc-whyus">
        {WHY_US_ROWS.map(({ them, us }) => (
          <li key={us}>
            <del>{t(them)}</del>
            <ins>{t(us)}</ins>
          </li>
        ))}
      </ul>
    </Sheet>
  )
}
