import { useRef, useState } from 'react'
import type { OwnerRoleCard } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { isApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useRunGuard } from '../../shell/kit/data/useRunGuard'
import { formatGroupedNumber } from '../../shell/kit/format'
import { Banner, Button, useToast } from '../../shell/kit/ui'
import { CoverChoice } from './CoverChoice'
import { FilePicker } from './FilePicker'
import { OwnField, OwnFormSheet } from './OwnFormSheet'
import { MAX_SCRIPT_NAME, MAX_SCRIPT_TEXT, readScriptFile, SCRIPT_FILES } from './scriptFile'
import { type Attempt, LONG_TOAST_MS, useOwnForm } from './useOwnForm'

const scriptForm = (card: OwnerRoleCard | null) => ({
  name: card?.name ?? '',
  intro: card?.intro ?? '',
  scriptText: card?.scriptText ?? '',
})

type ScriptForm = ReturnType<typeof scriptForm>

interface ScriptUploadSheetProps {
  readonly open: boolean
  /** Null for a new script. */
  readonly card: OwnerRoleCard | null
  readonly onClose: () => void
  readonly onSaved: () => void
}

export function ScriptUploadSheet({ open, card, onClose, onSaved }: ScriptUploadSheetProps) {
  const { t } = useI18n()
  const { roleplay } = useApi()
  const toast = useToast()
  const [cover, setCover] = useState<string | null>(null)
  const upload = useScriptUpload(cover)
  const form = useOwnForm({
    open,
    kind: 'script',
    id: card?.id,
    start: scriptForm(card),
    findMade: async ({ name, scriptText }) => {
      const own = await roleplay.mine('script')
      return own.find(made => made.name === name.trim() && made.scriptText?.trim() === scriptText.trim())?.id
    },
    findNow: async () => {
      const now = (await roleplay.mine('script')).find(({ id }) => id === card?.id)
      return now && scriptForm(now)
    },
    send: (values, attempt) => upload(values, { ...attempt, madeId: card?.id ?? attempt.madeId }),
    onSaved: ({ coverNote, isFlagged }) => {
      if (card) toast(t('已保存'))
      else if (coverNote) toast(coverNote, LONG_TOAST_MS)
      else toast(t(isFlagged ? '已收下（含待复核内容，上架时会重点核对）' : '剧本已保存，仅自己可玩'))
      onSaved()
    },
  })
  const { values, change } = form
  const file = useRef<HTMLInputElement>(null)
  const startRead = useRunGuard()

  const read = async (picked: File) => {
    const isLatest = startRead()
    const script = await readScriptFile(picked).catch(() => null)
    if (!isLatest()) return
    if (!script) {
      toast(t('读取文件失败'))
      return
    }
    change(({ name }) => ({ scriptText: script.text, name: name.trim() === '' ? script.name : name }))
    if (script.isGb18030) toast(t('已按国标编码读入（这份 txt 不是 UTF-8）'))
    if (script.isCut) toast(t('文件较长，只读入了前 5 万字'), LONG_TOAST_MS)
  }

  return (
    <OwnFormSheet
      open={open}
      title={t(card ? '编辑剧本' : '上传剧本')}
      form={form}
      isComplete={values.name.trim() !== '' && values.scriptText.trim() !== ''}
      isOtherwiseDirty={cover !== null}
      busyText="机审中…"
      onClose={onClose}
    >
      {card?.status === 'published' ? (
        <Banner>{t('提示：这个剧本已上架，保存改动会自动撤回广场，重新申请后再上架。')}</Banner>
      ) : (
        <p className="qc-hint">{t('上传后默认仅自己可玩；想让大家玩，通过机审与平台复核后即可上架。')}</p>
      )}
      <OwnField
        label={t('剧本名')}
        max={MAX_SCRIPT_NAME}
        value={values.name}
        onChange={name => change({ name })}
      />
      <OwnField
        label={t('一句话简介')}
        note={t('可选')}
        max={60}
        value={values.intro}
        onChange={intro => change({ intro })}
      />
      <OwnField
        label={t('剧本正文')}
        note={t('≤5 万字')}
        max={MAX_SCRIPT_TEXT}
        rows={10}
        uncounted
        placeholder={t('直接粘贴，或选择 txt 文件')}
        value={values.scriptText}
        onChange={scriptText => change({ scriptText })}
      />
      <div className="own-file">
        <Button small onClick={() => file.current?.click()}>
          {t('选 txt 文件')}
        </Button>
        <span>{t('{n} 字', { n: formatGroupedNumber([...values.scriptText].length) })}</span>
      </div>
      <FilePicker input={file} label={t('选 txt 文件')} accept={SCRIPT_FILES} onPick={read} />
      {!card && <CoverChoice cover={cover} onChange={setCover} />}
    </OwnFormSheet>
  )
}

/** Saves a script, then its cover. A cover that fails leaves the script where it is. */
function useScriptUpload(cover: string | null) {
  const { t } = useI18n()
  const { roleplay } = useApi()

  const uploadCover = async (cardId: string, picture: string): Promise<string | null> => {
    try {
      const { reviewAction } = await roleplay.uploadMedia(cardId, 'portrait', picture)
      return reviewAction === 'flag' ? t('封面已收下，上架时会一并复核') : null
    } catch (error) {
      const isRefused = isApiError(error) && error.code === 'IMAGE_BLOCKED'
      return isRefused ? error.message : t('封面上传失败，可稍后在「我的剧本」里换图')
    }
  }

  return async ({ name, intro, scriptText }: ScriptForm, { madeId, isKept }: Attempt) => {
    const body = { name: name.trim(), intro: intro.trim() || null, scriptText }
    const script = madeId ? await roleplay.update(madeId, body) : await roleplay.createScript(body)
    isKept()
    return {
      isFlagged: ('reviewAction' in script ? script.reviewAction : script.review?.action) === 'flag',
      coverNote: cover && (await uploadCover(script.id, cover)),
    }
  }
}
