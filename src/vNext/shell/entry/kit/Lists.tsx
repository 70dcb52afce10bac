/*
 * Shows the ways to present lists in one tile: the settings rows, and a card whose flush body
 * holds a table inside a ScrollArea. The table is built from a small fixed ledger; its words go
 * through `t`, while times and amounts are printed as they stand.
 */
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Card, ScrollArea } from '../../kit/ui'
import { SettingsRows } from './SettingsRows'
import { Tile } from './Tile'

/**
 * Time, kind and signed amount of each entry. The time serves as the React key of its row, so it
 * must stay unique; the kind is a key for `t`. The description column is not stored here, as each
 * row prints the same sentence between kind and amount.
 */
const LEDGER = [
  ['07-13 08:52', '消费', '-¥0.0184'],
  ['07-13 08:40', '充值', '+¥50.0000'],
  ['07-12 21:07', '消费', '-¥1.2000'],
] as const

export function Lists() {
  const { t } = useI18n()
  return (
    <Tile title="Rows · Card · ScrollArea">
      <SettingsRows />
      <Card
        title={t('资金流水')}
        extra={
          <a className="qc-more" href="#/wallet">
            {t('更多')}
          </a>
        }
        flush
      >
        <ScrollArea>
          <table className="qc-table is-fold">
            <thead>
              <tr>
                {['时间', '类型', '说明'].map(name => (
                  <th key={name}>{t(name)}</th>
                ))}
                <th className="is-num">{t('金额')}</th>
              </tr>
            </thead>
            <tbody>
              {LEDGER.map(([time, kind, amount]) => (
                <tr key={time}>
                  <td>{time}</td>
                  <td>{t(kind)}</td>
                  <td className="is-title">{t('一个账号，装下你需要的所有模型')}</td>
                  <td className="is-num is-sum">
                    <b>{amount}</b>
                  </td>
                </tr>
              ))}
            </tbody>
          </table>
        </ScrollArea>
      </Card>
    </Tile>
  )
}
