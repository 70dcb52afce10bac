import { useRef, useState } from 'react'
import type { RoleplayApi } from '../../core/api/QichuanApi'
import type { OwnerRoleCard, ReviewedRoleCard } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { toApiError, wasAnswered } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { changedFields } from '../../shell/kit/data/mergeChanges'
import { useAction } from '../../shell/kit/data/useAction'
import { type Edit, useEditor } from '../../shell/kit/data/useEditor'
import { useRunGuard } from '../../shell/kit/data/useRunGuard'
import { formatGroupedNumber } from '../../shell/kit/format'
import { Banner, Button, useToast } from '../../shell/kit/ui'
import { CoverChoice } from './CoverChoice'
import { isRefusedText, LONG_TOAST_MS, SCRIPT_EDITOR } from './editors'
import { FilePicker } from './FilePicker'
import { OwnField, OwnFormSheet } from './OwnFormSheet'
import { MAX_SCRIPT_NAME, MAX_SCRIPT_TEXT, readScriptFile, SCRIPT_FILES } from './scriptFile'
import { isScriptComplete, SCRIPT_FIELDS, type ScriptForm, scriptForm, scriptInput } from './scriptForm'

interface SavedScript {
  readonly script: OwnerRoleCard | ReviewedRoleCard
  readonly coverNote: Promise<string | null> | null
}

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
  const sendCover = useCoverUpload()
  const finish = useAction({
    send: async ({ script, coverNote }: SavedScript) => ({ script, note: await coverNote }),
    onDone: ({ script, note }) => {
      const verdict = 'reviewAction' in script ? script.reviewAction : script.review?.action
      if (card) toast(t('已保存'))
      else if (note) toast(note, LONG_TOAST_MS)
      else {
        toast(t(verdict === 'flag' ? '已收下（含待复核内容，上架时会重点核对）' : '剧本已保存，仅自己可玩'))
      }
      onSaved()
    },
  })
  const editor = useEditor({
    name: SCRIPT_EDITOR,
    stored: card,
    idOf: ({ id }) => id,
    formOf: scriptForm,
    fields: SCRIPT_FIELDS,
    read: async ({ id }) => (await roleplay.mine('script')).find(own => own.id === id),
    findMade: async ({ name, scriptText }) => {
      const own = await roleplay.mine('script')
      return own.find(made => made.name === name.trim() && made.scriptText?.trim() === scriptText.trim())
    },
    send: async edit => {
      const script = await saveScript(roleplay, edit)
      // Not awaited: the words are safe now, whatever becomes of their cover.
      return { script, coverNote: cover ? sendCover(script.id, cover) : null }
    },
    onSaved: finish.run,
    inline: isRefusedText,
  })
  const { form, change } = editor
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
      editor={{ ...editor, busy: editor.busy || finish.busy }}
      dirty={editor.isChanged || cover !== null}
      isComplete={isScriptComplete(form)}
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
        value={form.name}
        onChange={name => change({ name })}
      />
      <OwnField
        label={t('一句话简介')}
        note={t('可选')}
        max={60}
        value={form.intro}
        onChange={intro => change({ intro })}
      />
      <OwnField
        label={t('剧本正文')}
        note={t('≤5 万字')}
        max={MAX_SCRIPT_TEXT}
        rows={10}
        uncounted
        placeholder={t('直接粘贴，或选择 txt 文件')}
        value={form.scriptText}
        onChange={scriptText => change({ scriptText })}
      />
      <div className="own-file">
        <Button small onClick={() => file.current?.click()}>
          {t('选 txt 文件')}
        </Button>
        <span>{t('{n} 字', { n: formatGroupedNumber([...form.scriptText].length) })}</span>
      </div>
      <FilePicker input={file} label={t('选 txt 文件')} accept={SCRIPT_FILES} onPick={read} />
      {!card && <CoverChoice cover={cover} onChange={setCover} />}
    </OwnFormSheet>
  )
}

function saveScript(
  roleplay: RoleplayApi,
  { form, now, isSaved }: Edit<OwnerRoleCard, ScriptForm>,
): Promise<OwnerRoleCard | ReviewedRoleCard> {
  const input = scriptInput(form)
  if (!now) return roleplay.createScript(input)
  // Any change takes it off the shelf.
  if (isSaved) return Promise.resolve(now)
  return roleplay.update(now.id, changedFields(scriptInput(scriptForm(now)), input))
}

/** A cover that fails leaves the script where it is: what is to be said about it, if anything. */
function useCoverUpload() {
  const { t } = useI18n()
  const { roleplay } = useApi()
  return async (cardId: string, picture: string): Promise<string | null> => {
    try {
      const { reviewAction } = await roleplay.uploadMedia(cardId, 'portrait', picture)
      return reviewAction === 'flag' ? t('封面已收下，上架时会一并复核') : null
    } catch (failure) {
      const error = toApiError(failure)
      if (error.code === 'IMAGE_BLOCKED') return error.message
      if (!wasAnswered(error)) return t('剧本已保存。封面没有等到回复，可能已经收下；请在「我的剧本」里核对')
      return t('封面上传失败，可稍后在「我的剧本」里换图')
    }
  }
}
