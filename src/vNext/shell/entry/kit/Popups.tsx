import { Globe, GlobeOff, Sparkles } from 'lucide-react'
import { useRef, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Menu, TermHint } from '../../kit/ui'
import { Line, Tile } from './Tile'

export function Popups() {
  const { t } = useI18n()
  const anchor = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const [search, setSearch] = useState('auto')
  const options = [
    ['auto', '联网搜索', Sparkles],
    ['always', '搜索', Globe],
    ['off', '不联网', GlobeOff],
  ] as const
  return (
    <Tile title="Menu · TermHint">
      <Line>
        <Button
          ref={anchor}
          small
          aria-haspopup="menu"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
        >
          <Globe size={15} className="qc-icon" />
          {t('联网搜索')}
        </Button>
        <Menu
          open={isOpen}
          onClose={() => setIsOpen(false)}
          anchor={anchor}
          label={t('联网搜索')}
          titled
          items={options.map(([value, label, Icon]) => ({
            label: t(label),
            icon: <Icon size={17} className="qc-icon" />,
            active: search === value,
            onSelect: () => setSearch(value),
          }))}
        />
        <span>
          {t('可用余额')}{' '}
          <TermHint text={t('价签 = 花 1 元大约能写多少字，¥ 越多越贵；聊得越久每轮越贵，费用以账单为准')} />
        </span>
      </Line>
    </Tile>
  )
}
