import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import {
  Button,
  ConfirmDialog,
  ConflictDialog,
  Dialog,
  Field,
  Sheet,
  SideDrawer,
  StateBlock,
  TextInput,
  useToast,
} from '../../kit/ui'
import { SettingsRows } from './SettingsRows'
import { Line, Tile } from './Tile'

const CONTRADICTIONS = [
  { name: 'name', label: '昵称', mine: '林舟', theirs: '小林' },
  { name: 'limit', label: '日限额（元）', mine: '¥20', theirs: '' },
]

export function Surfaces() {
  const { t } = useI18n()
  const showToast = useToast()
  const [open, setOpen] = useState<'sheet' | 'dirty' | 'drawer' | 'dialog' | 'confirm' | 'conflict' | null>(
    null,
  )
  const [text, setText] = useState('')
  const close = () => setOpen(null)
  return (
    <Tile title="Sheet · SideDrawer · Dialog · ConfirmDialog · ConflictDialog · useToast">
      <Line>
        <Button small onClick={() => setOpen('sheet')}>
          Sheet
        </Button>
        <Button small onClick={() => setOpen('dirty')}>
          Sheet dirty
        </Button>
        <Button small onClick={() => setOpen('drawer')}>
          SideDrawer
        </Button>
        <Button small onClick={() => setOpen('dialog')}>
          Dialog
        </Button>
        <Button small onClick={() => setOpen('confirm')}>
          ConfirmDialog
        </Button>
        <Button small onClick={() => setOpen('conflict')}>
          ConflictDialog
        </Button>
        <Button small onClick={() => showToast(t('昵称已更新'))}>
          Toast
        </Button>
      </Line>
      <div className="kit-screen">
        <section className="qc-screen">
          <StateBlock title={t('选择一个会话查看全文')} />
          <Sheet open={open === 'sheet'} onClose={close} title={t('账号与安全')} footnote={t('更多')}>
            <SettingsRows />
          </Sheet>
          <Sheet open={open === 'dirty'} onClose={close} title={t('修改昵称')} dirty={text !== ''}>
            <Field label={t('昵称')} hint={t('昵称需为 1–24 个字符')}>
              <TextInput value={text} onChange={setText} />
            </Field>
          </Sheet>
          <SideDrawer open={open === 'drawer'} onClose={close} title={t('会话')}>
            <StateBlock title={t('还没有会话')} />
          </SideDrawer>
        </section>
      </div>
      <Dialog
        open={open === 'dialog'}
        onClose={close}
        title={t('修改昵称')}
        error={text ? undefined : t('昵称需为 1–24 个字符')}
        footer={
          <Button small variant="primary" onClick={close}>
            {t('保存')}
          </Button>
        }
      >
        <Field label={t('昵称')}>
          <TextInput value={text} onChange={setText} />
        </Field>
      </Dialog>
      <ConfirmDialog
        open={open === 'confirm'}
        title={t('放弃未保存的修改？')}
        message={t('现在关掉的话，刚写的内容会丢掉。')}
        confirmText="放弃"
        danger
        onConfirm={close}
        onCancel={close}
      />
      <ConflictDialog
        conflict={
          open === 'conflict' ? { contradictions: CONTRADICTIONS, settle: close, cancel: close } : null
        }
      />
    </Tile>
  )
}
