import { Camera, FileText, Image, Link, Plus } from 'lucide-react'
import { type ComponentProps, type RefObject, useRef, useState } from 'react'
import { isNativeRuntime } from '../../core/device/platform'
import { fetchTool } from '../../core/diagnostics/missingTool'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IconButton, Menu, useToast } from '../../shell/kit/ui'
import { ATTACHMENT_ACCEPT } from '../attachments/documentKind'
import { isEditingImages } from '../rules/activeModel'
import { useChat } from '../state/chatState'
import { addDocumentFiles, addImageFiles } from './attach'
import { useComposer } from './composerContext'

export function AttachmentButton({ disabled }: { disabled: boolean }) {
  const { t } = useI18n()
  const composer = useComposer()
  const isImageEdit = useChat(isEditingImages)
  const [isOpen, setIsOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  const camera = useRef<HTMLInputElement>(null)
  const album = useRef<HTMLInputElement>(null)
  const documents = useRef<HTMLInputElement>(null)
  const takePhoto = useShellCamera()

  const addImages = (files: readonly File[]) => void addImageFiles(composer, files)
  const label = t('添加图片、文件或链接')
  return (
    <>
      <IconButton
        ref={button}
        label={label}
        disabled={disabled}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Plus size={21} className="qc-icon" />
      </IconButton>
      <Menu
        open={isOpen && !disabled}
        onClose={() => setIsOpen(false)}
        anchor={button}
        label={label}
        items={[
          {
            label: t('拍照'),
            icon: <Camera size={18} className="qc-icon" />,
            onSelect: () => (isNativeRuntime() ? void takePhoto() : camera.current?.click()),
          },
          {
            label: t('从相册选择'),
            icon: <Image size={18} className="qc-icon" />,
            onSelect: () => album.current?.click(),
          },
          {
            label: t('文件'),
            icon: <FileText size={18} className="qc-icon" />,
            disabled: isImageEdit,
            title: isImageEdit ? t('改图模式不支持文件') : undefined,
            onSelect: () => documents.current?.click(),
          },
          {
            label: t('链接'),
            icon: <Link size={18} className="qc-icon" />,
            disabled: isImageEdit,
            title: isImageEdit ? t('改图模式不支持链接') : undefined,
            onSelect: () => composer.store.setState({ linkOpen: true }),
          },
        ]}
      />
      <Picker picker={camera} accept="image/*" capture="environment" onPick={addImages} />
      <Picker picker={album} accept="image/*" multiple onPick={addImages} />
      <Picker
        picker={documents}
        accept={ATTACHMENT_ACCEPT}
        multiple
        onPick={files => void addDocumentFiles(composer, files)}
      />
    </>
  )
}

interface PickerProps extends ComponentProps<'input'> {
  readonly picker: RefObject<HTMLInputElement | null>
  readonly onPick: (files: readonly File[]) => void
}

function Picker({ picker, onPick, ...input }: PickerProps) {
  return (
    <input
      {...input}
      ref={picker}
      type="file"
      hidden
      onChange={event => {
        const files = [...(event.target.files ?? [])]
        // Emptied, so that the same file can be picked again.
        event.target.value = ''
        onPick(files)
      }}
    />
  )
}

/** Opens the phone shell's camera; of several presses, the last one counts. */
function useShellCamera(): () => Promise<void> {
  const { t } = useI18n()
  const composer = useComposer()
  const toast = useToast()
  const latest = useRef({})
  return async () => {
    const started = composer.origin()
    if (!started.userId) return
    const request = {}
    latest.current = request
    const isWanted = () => latest.current === request && composer.isSameAccount(started)
    try {
      const { captureCameraPhoto } = await fetchTool(() => import('./camera'))
      const photo = await captureCameraPhoto()
      if (photo && isWanted()) await addImageFiles(composer, [photo])
    } catch {
      if (isWanted()) toast(t('无法打开相机，请检查权限后重试'))
    }
  }
}
