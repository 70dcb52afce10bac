/*
 * Shows the components for choosing and marking in one tile: chips, filters, segments, tabs,
 * picks, tiles and a slider. The chips are fixed, while the other controls are driven by local
 * state, so they can be tried without changing a setting of the application. Some pieces of state
 * are shared by two controls, so using one moves the other as well.
 */
import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { FONT_SCALE_OPTIONS } from '../../kit/theme/appearance'
import { Chip, Choice, FilterRow, Picks, SegmentedControl, Slider, TabLine, Tiles } from '../../kit/ui'
import { Line, Tile } from './Tile'

export function Choices() {
  const { t } = useI18n()
  // Holds the untranslated text, which also serves as key and as argument of `t`; comparing it
  // with `text` therefore still works after a change of language.
  const [kind, setKind] = useState('全部')
  // Shared by the SegmentedControl and the Picks. Only the former disables `xlarge`, so choosing
  // it in the Picks makes the segments show a disabled option as their value.
  const [size, setSize] = useState('standard')
  // Shared by the TabLine and the Tiles, which translate it both ways: `wallet` stands for tile 10
  // and `usage` for tile 50. Tile 100 is disabled and has no tab of its own.
  const [tab, setTab] = useState('wallet')
  const [heat, setHeat] = useState(0.7)
  return (
    <Tile title="Chip · Choice · FilterRow · SegmentedControl · TabLine · Picks · Tiles · Slider">
      <Line>
        <Chip>{t('正常')}</Chip>
        <Chip tone="warn">{t('处理中')}</Chip>
        <Chip tone="danger">{t('已停用')}</Chip>
        <Chip tone="neutral">{t('已冲正')}</Chip>
        <Chip tone="accent">{t('回复中')}</Chip>
        <span className="qc-count">12</span>
      </Line>
      <FilterRow label={t('资金流水')}>
        {['全部', '充值', '消费', '资金流水', '用量明细', '邀请码', '其他'].map(text => (
          <Choice key={text} active={kind === text} disabled={text === '其他'} onClick={() => setKind(text)}>
            {t(text)}
          </Choice>
        ))}
      </FilterRow>
      <SegmentedControl
        label={t('字号')}
        block
        options={FONT_SCALE_OPTIONS.map(({ value, label }) => ({
          value,
          label: t(label),
          disabled: value === 'xlarge',
        }))}
        value={size}
        onChange={setSize}
      />
      <TabLine
        label={t('钱包')}
        options={[
          { value: 'wallet', label: t('钱包') },
          { value: 'usage', label: t('用量明细'), mark: <span className="qc-count">3</span> },
        ]}
        value={tab}
        onChange={setTab}
      />
      <Picks
        label={t('字号')}
        options={FONT_SCALE_OPTIONS.map(({ value, label }) => ({
          value,
          label: t(label),
          hint: t('一个账号，装下你需要的所有模型'),
        }))}
        value={size}
        onChange={setSize}
      />
      <Tiles
        label={t('充值')}
        columns={3}
        options={['10', '50', '100'].map(value => ({ value, label: `¥${value}`, disabled: value === '100' }))}
        value={tab === 'wallet' ? '10' : '50'}
        onChange={value => setTab(value === '10' ? 'wallet' : 'usage')}
      />
      <Slider label={t('字号')} value={heat} min={0} max={2} step={0.1} onChange={setHeat} />
    </Tile>
  )
}
