import { useEffect, useRef, useState } from 'react'
import { useSession } from '../../core/contexts'
import { markReturnToDrawer } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useTakeOnce } from '../../shell/kit/data/useTakeOnce'
import { replaceRoute } from '../../shell/kit/routing/route'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import { Loaded, PageHeader, Screen, Skeleton, useToast } from '../../shell/kit/ui'
import { NoModelState } from '../shared/NoModelState'
import { StudioGo } from '../shared/StudioGo'
import { ImageWorksSection } from '../works/ImageWorksSection'
import { createImageForm, type ImageForm } from './createImageForm'
import { EditGroup } from './EditGroup'
import { GenerateNotices } from './GenerateNotices'
import { GeneratingWorks } from './GeneratingWorks'
import './imageStudio.css'
import { ImageModelChoice, ImageOptions, PromptField } from './ImageFormFields'
import { InspirationLibrary } from './inspiration/InspirationLibrary'
import { useInspiration } from './inspiration/useInspiration'
import { MaskPainter } from './mask/MaskPainter'
import { ReferenceGroup } from './ReferenceGroup'
import { useImageStudio } from './useImageStudio'

export function ImageStudioPage() {
  const toast = useToast()
  const userId = useSession().user?.id ?? ''
  const form = useTakeOnce(() => createImageForm({ userId, say: toast }))
  return form && <ImageStudio form={form} />
}

function ImageStudio({ form }: { form: ImageForm }) {
  const { t } = useI18n()
  const studio = useImageStudio(form)
  const { state, works, isGenerating, imageModels } = studio
  const prompt = useRef<HTMLTextAreaElement>(null)
  const relayHeading = useRef<HTMLHeadingElement>(null)
  const worksSection = useRef<HTMLElement>(null)
  const [isPainting, setIsPainting] = useState(false)

  const writePrompt = () => {
    prompt.current?.scrollIntoView({ behavior: 'smooth', block: 'center' })
    prompt.current?.focus({ preventScroll: true })
  }
  const editFromUrl = async (url: string) => {
    const isThere = await form.startEditFromUrl(url)
    if (isThere) writePrompt()
    return isThere
  }
  const editFromFile = async (file: File) => {
    if (await form.startEdit(file)) writePrompt()
  }
  const pickInspiration = useInspiration(form, { editFromUrl, writePrompt })
  const isListed = studio.models.data !== undefined && works.local.data !== undefined
  useScrollTo('transfer', relayHeading, isListed)
  useScrollTo('works', worksSection, isListed)

  const { edit } = state
  const hasModels = imageModels.length > 0
  return (
    <Screen
      split
      pageClassName="qc-imgstudio"
      header={
        <PageHeader title={t('文生图')} back="/chat" backLabel="返回聊天" onBack={markReturnToDrawer} />
      }
    >
      <Loaded state={studio.models} skeleton={<StudioSkeleton />}>
        {() => (
          <>
            <section className="qc-imgform">
              {hasModels ? (
                <>
                  <InspirationLibrary disabled={isGenerating} onPick={pickInspiration} />
                  <ImageModelChoice studio={studio} />
                  {edit ? (
                    <EditGroup studio={studio} edit={edit} onPaint={() => setIsPainting(true)} />
                  ) : (
                    <ReferenceGroup studio={studio} onEditFile={file => void editFromFile(file)} />
                  )}
                  <PromptField ref={prompt} studio={studio} />
                  <ImageOptions studio={studio} />
                  <StudioGo
                    cost={studio.cost}
                    busy={isGenerating}
                    disabled={!studio.isReady}
                    onClick={studio.generate}
                    notices={<GenerateNotices studio={studio} />}
                  >
                    {t('生成')}
                  </StudioGo>
                </>
              ) : (
                <NoModelState
                  title="现在还不能生成图片"
                  feedback="【文生图】我想用文生图，但页面显示没有可用的模型。"
                />
              )}
            </section>
            <ImageWorksSection
              works={works}
              progress={<GeneratingWorks studio={studio} />}
              isGenerating={isGenerating}
              onEdit={src => void editFromUrl(src)}
              relayHeading={relayHeading}
              section={worksSection}
            />
          </>
        )}
      </Loaded>
      {edit?.base && (
        <MaskPainter
          open={isPainting}
          src={edit.base}
          initialOverlay={edit.mask?.overlay ?? null}
          onDone={mask => {
            form.setMask(mask)
            setIsPainting(false)
            writePrompt()
          }}
          onClose={() => setIsPainting(false)}
        />
      )}
    </Screen>
  )
}

function StudioSkeleton() {
  const { t } = useI18n()
  return (
    <div className="qc-imgform" role="status" aria-label={t('加载中')}>
      <Skeleton height={52} radius="var(--radius-card)" />
      <Skeleton height={120} radius="var(--radius-card)" />
      <Skeleton height={180} radius="var(--radius-card)" />
    </div>
  )
}

/** Links that speak of the relay box, or of finished pictures, lead straight there. */
function useScrollTo(
  focus: 'transfer' | 'works',
  target: { readonly current: HTMLElement | null },
  isReady: boolean,
) {
  const isWanted = useHashRoute().query.get('focus') === focus
  useEffect(() => {
    if (!isWanted || !isReady) return
    target.current?.scrollIntoView({ behavior: 'smooth', block: 'start' })
    // Else the next link would lead to the address that is there already, and nothing would move.
    replaceRoute('/images')
  }, [isWanted, isReady, target])
}
