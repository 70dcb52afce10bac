/*
 * Shows a hero with a balance above a row of key figures, some of them toned. The values are
 * finished strings, currency sign and separators included, so nothing is calculated or formatted
 * here.
 */
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Amount, Button, Hero, Kpi } from '../../kit/ui'
import { Tile } from './Tile'

export function Figures() {
  const { t } = useI18n()
  return (
    <Tile title="Hero · Amount · Kpi">
      <Hero>
        <p className="qc-hero-label">{t('可用余额')}</p>
        <Amount>¥1,286.5000</Amount>
        <Button variant="primary">{t('充值')}</Button>
      </Hero>
      <div className="qc-kpis">
        <Kpi label={t('模型请求数')} value="18,630" onClick={() => {}} />
        <Kpi label={t('错误率')} value="6.4%" tone="danger" />
        <Kpi label={t('处理中')} value="3" tone="warn" />
        <Kpi label={t('正常')} value="99.2%" />
      </div>
    </Tile>
  )
}
