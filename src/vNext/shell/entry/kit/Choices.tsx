import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { FONT_SCALE_OPTIONS } from '../../theme/appearance'
import { Chip, Choice, FilterRow, SegmentedControl } from '../../ui'
import { Line, Tile } from './Tile'

export function Choices() {
  const { t } = useI18n()
  const [kind, setKind] = useState('全部')
  const [size, setSize] = useState('standard')
  return (
    <Tile title="Chip · Choice · FilterRow · SegmentedControl">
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
    </Tile>
  )
}
