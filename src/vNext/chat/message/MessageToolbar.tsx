import { Check, Copy, Ellipsis, MessageSquareWarning, Pencil, RefreshCw, Trash2 } from 'lucide-react'
import type { MouseEvent } from 'react'
import type { ChatItem } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useBriefly } from '../../shell/kit/data/useBriefly'
import { classes, IconButton, isRepeatedPress } from '../../shell/kit/ui'
import { useActionsBlock, useMessageActions } from './messageActions'
import { isUnsent } from './messageRules'

const COPIED_MS = 1400
const ARMED_MS = 3000

interface ToolProps {
  readonly item: ChatItem
}

/** Below the message; over its text while the end is far; or there only while the mouse passes. */
export type ToolbarPlace = 'resting' | 'floating' | 'passing'

/** The tools of one message. */
export function MessageToolbar({ item, place }: ToolProps & { readonly place: ToolbarPlace }) {
  const { t } = useI18n()
  return (
    <div className={`qc-msg-tools is-${place}`} role="toolbar" aria-label={t('消息操作')}>
      {item.status === 'failed' ? (
        <>
          {item.content.trim() && <CopyTool item={item} />}
          <DeleteTool item={item} />
        </>
      ) : (
        <AnsweredTools item={item} />
      )}
    </div>
  )
}

function AnsweredTools({ item }: ToolProps) {
  const { t } = useI18n()
  const { regenerate, edit, feedback, openActions } = useMessageActions()
  const block = useActionsBlock()
  const isDisabled = block !== null || !item.serverId
  return (
    <>
      <IconButton
        small
        label={t('在下方重新回答')}
        title={block === null ? t('在下方重新回答') : t(block)}
        disabled={isDisabled}
        onClick={() => regenerate(item)}
      >
        <RefreshCw size={16} className="qc-icon" />
      </IconButton>
      <IconButton
        small
        label={t('编辑')}
        title={block === null ? t('编辑') : t(block)}
        disabled={block !== null || !(item.serverId || isUnsent(item))}
        onClick={() => edit(item)}
      >
        <Pencil size={16} className="qc-icon" />
      </IconButton>
      <CopyTool item={item} />
      <IconButton small label={t('反馈这条回答')} onClick={() => feedback(item)}>
        <MessageSquareWarning size={16} className="qc-icon" />
      </IconButton>
      <IconButton
        small
        label={t('更多操作')}
        title={t('更多（引用 / 删除 / 导出 Word）')}
        onClick={() => openActions(item)}
      >
        <Ellipsis size={16} className="qc-icon" />
      </IconButton>
    </>
  )
}

function CopyTool({ item }: ToolProps) {
  const { t } = useI18n()
  const { copy } = useMessageActions()
  const [isCopied, showCopied] = useBriefly(COPIED_MS)
  const press = async () => {
    if (!isCopied && (await copy(item))) showCopied()
  }
  return (
    <IconButton small label={t(isCopied ? '已复制' : '复制')} onClick={() => void press()}>
      {isCopied ? <Check size={16} className="qc-icon" /> : <Copy size={16} className="qc-icon" />}
    </IconButton>
  )
}

function DeleteTool({ item }: ToolProps) {
  const { t } = useI18n()
  const { remove } = useMessageActions()
  const [isArmed, arm, disarm] = useBriefly(ARMED_MS)
  const press = (event: MouseEvent) => {
    if (!isArmed) return arm()
    if (isRepeatedPress(event)) return
    disarm()
    remove(item)
  }
  return (
    <IconButton
      small
      label={t(isArmed ? '再点一次确认删除' : '删除')}
      className={classes(isArmed && 'is-danger')}
      onClick={press}
    >
      <Trash2 size={16} className="qc-icon" />
    </IconButton>
  )
}
