import { useState } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { BusyButton, Button, Field, Form, Sheet, TextInput, useToast } from '../../shell/kit/ui'
import { changedRecord, expectOwnRecord } from '../security/ownRecord'

const MAX_LENGTH = 24

interface NicknameSheetProps {
  readonly open: boolean
  readonly onClose: () => void
  /** The present name. */
  readonly current: string
}

export function NicknameSheet({ open, onClose, current }: NicknameSheetProps) {
  const { t } = useI18n()
  const api = useApi()
  const { store } = useSession()
  const toast = useToast()
  const [name, setName] = useState(current)
  const [isRefused, setIsRefused] = useState(false)
  const [shownFor, setShownFor] = useState({ open, current })
  if (shownFor.open !== open || shownFor.current !== current) {
    setShownFor({ open, current })
    if (open) setName(current)
    setIsRefused(false)
  }

  const save = useAction({
    send: async (displayName: string) => {
      const takeOver = expectOwnRecord(store)
      if (!takeOver) return false
      const answer = api.auth.updateMe({ displayName })
      return takeOver(await changedRecord(api, answer, now => now.displayName === displayName))
    },
    onDone: isKept => {
      if (!isKept) return
      toast(t('昵称已更新'))
      onClose()
    },
    inline: true,
    isRepeatable: true,
    scope: open,
  })
  const edit = (text: string) => {
    setName(text)
    setIsRefused(false)
    save.clearError()
  }
  const submit = () => {
    const wanted = name.trim()
    if (wanted.length < 1 || wanted.length > MAX_LENGTH) setIsRefused(true)
    else if (wanted === current) onClose()
    else save.run(wanted)
  }

  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('修改昵称')}
      closeDisabled={save.busy}
      dirty={name !== current}
    >
      <Form onSubmit={submit}>
        <Field
          label={t('昵称（1–24 个字符）')}
          error={isRefused ? t('昵称需为 1–24 个字符') : save.error?.message}
        >
          <TextInput
            aria-label={t('昵称')}
            value={name}
            maxLength={MAX_LENGTH}
            autoFocus
            autoComplete="nickname"
            enterKeyHint="done"
            onChange={edit}
          />
        </Field>
        <div className="qc-sheet-do">
          <Button variant="ghost" disabled={save.busy} onClick={onClose}>
            {t('取消')}
          </Button>
          {/* No submit button: while disabled it would swallow the Enter that tells what is wrong. */}
          <BusyButton variant="primary" busy={save.busy} disabled={name.trim() === ''} onClick={submit}>
            {t('保存')}
          </BusyButton>
        </div>
      </Form>
    </Sheet>
  )
}
