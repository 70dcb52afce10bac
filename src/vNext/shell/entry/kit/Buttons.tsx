/*
 * Lays out the button components of the kit in one tile, four lines of them, so that variants,
 * sizes and states can be compared side by side. Labels pass through `t`, so they follow the
 * chosen language. The first BusyButton is the one control here that reacts to a press; the others
 * hold a fixed state, such as disabled, pressed or busy.
 */
import { Copy, Search, Star } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton, Button, IconButton, NewChatIcon } from '../../kit/ui'
import { Line, Tile } from './Tile'

export function Buttons() {
  const { t } = useI18n()
  // Drives the first BusyButton alone. The second has `busy` fixed, which keeps its `busyText` in
  // view without a press.
  const [isBusy, setIsBusy] = useState(false)
  // Plays a request that takes 1.6 seconds: busy at once, idle again when the timer fires. Nothing
  // is sent, and there is no path for a failure.
  const work = () => {
    setIsBusy(true)
    setTimeout(() => setIsBusy(false), 1600)
  }
  return (
    <Tile title="Button · BusyButton · IconButton">
      <Line>
        <Button variant="primary">{t('保存')}</Button>
        <Button>{t('兑换')}</Button>
        <Button variant="ghost">{t('取消')}</Button>
        <Button variant="danger">{t('删除')}</Button>
      </Line>
      <Line>
        <BusyButton variant="primary" busy={isBusy} onClick={work}>
          {t('登录')}
        </BusyButton>
        <BusyButton variant="primary" busy busyText={t('登录中…')}>
          {t('登录')}
        </BusyButton>
        <Button variant="primary" disabled>
          {t('停用')}
        </Button>
      </Line>
      <Line>
        <Button small>
          <NewChatIcon size={15} />
          {t('新对话')}
        </Button>
        <Button small variant="ghost">
          {t('重试')}
        </Button>
        <Button small variant="ghost" disabled>
          {t('重试')}
        </Button>
        <Button small variant="text">
          {t('更多')}
        </Button>
        <Button small variant="text-danger">
          {t('停用')}
        </Button>
      </Line>
      <Line>
        <IconButton label={t('搜索')}>
          <Search size={20} className="qc-icon" />
        </IconButton>
        <IconButton label={t('搜索')} disabled>
          <Search size={20} className="qc-icon" />
        </IconButton>
        <IconButton label={t('收藏')} aria-pressed>
          <Star size={19} className="qc-icon" />
        </IconButton>
        <IconButton label={t('复制')} small>
          <Copy size={16} className="qc-icon" />
        </IconButton>
      </Line>
    </Tile>
  )
}
