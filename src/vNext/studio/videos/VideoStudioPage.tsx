import { type ReactNode, useCallback, useEffect, useRef } from 'react'
import type { ModelList, VideoTask } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { markReturnToDrawer } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useKept } from '../../shell/kit/data/useKept'
import { waitFrames } from '../../shell/kit/device/timing'
import { dismissFeatureSpotlight } from '../../shell/kit/guides/marks'
import { registerGenerationTask, requestNotificationPermission } from '../../shell/kit/inbox'
import { Loaded, PageHeader, prefersReducedMotion, Screen, Skeleton, TabLine } from '../../shell/kit/ui'
import { LazyPart } from '../../shell/kit/ui/LazyPart'
import { SpotlightDot } from '../../shell/kit/ui/SpotlightDot'
import { useGenerationWatch } from '../shared/useGenerationWatch'
import { useStudioModels } from '../shared/useStudioModels'
import { useWallet } from '../shared/useWallet'
import { SingleShot } from './create/SingleShot'
import { useShotForm } from './create/useShotForm'
import { useShotSubmission } from './create/useShotSubmission'
import { VIDEO_FACTORY } from './factoryParts'
import { type StudioTab, StudioTabs } from './StudioTabs'
import { useSamples } from './samples/useSamples'
import { TasksSection } from './tasks/TasksSection'
import { useVideoTasks } from './tasks/useVideoTasks'
import { useShotLines } from './useShotLines'
import { useStudioTab } from './useStudioTab'
import './videoStudio.css'
import { isDubbingModel, isStoryModel, isVideoModel } from './videoModels'
import { useUnseenWorks } from './works/useUnseenWorks'
import { useVideoWorks } from './works/useVideoWorks'
import { WorksSection } from './works/WorksSection'

/** Videos: thought out, made, and kept for a while. */
export function VideoStudioPage() {
  const { t } = useI18n()
  const userId = useSession().user?.id ?? ''
  return (
    <Screen
      header={
        <PageHeader title={t('生成视频')} back="/chat" backLabel="返回聊天" onBack={markReturnToDrawer} />
      }
    >
      <VideoStudio key={userId} userId={userId} />
    </Screen>
  )
}

function VideoStudio({ userId }: { userId: string }) {
  const { current: wallet = null, replace: setWallet } = useWallet()
  const models = useStudioModels(userId)
  const samples = useSamples(userId)

  const page = useStudioTab()
  const studio = useStartOfTab(page.tab)
  const works = useVideoWorks()
  const { first, items } = works.list
  const hasNewWorks = useUnseenWorks(userId, first.data && items, page.shownTab === 'works')
  const tasks = useVideoTasks({
    userId,
    onWallet: setWallet,
    onVideo: works.list.add,
  })
  const form = useShotForm(userId, models.data)
  const acceptTask = (task: VideoTask) => {
    tasks.list.add(task)
    registerGenerationTask(userId, 'video', task.id)
    requestNotificationPermission()
  }
  const submission = useShotSubmission(form, wallet, (task, wallet) => {
    acceptTask(task)
    setWallet(wallet)
    page.select('tasks')
  })
  useGenerationWatch(userId, 'video')

  const promptField = useRef<HTMLTextAreaElement>(null)
  const { showForm } = page
  const focusPrompt = useCallback(async () => {
    showForm()
    await waitFrames(2)
    promptField.current?.scrollIntoView?.({
      block: 'center',
      behavior: prefersReducedMotion() ? 'auto' : 'smooth',
    })
    promptField.current?.focus({ preventScroll: true })
  }, [showForm])

  const [mode, setMode] = useKept<StudioMode>('mode', 'single')
  const { lines, addLine } = useShotLines(userId)
  const writePrompt = () => {
    setMode('single')
    void focusPrompt()
  }
  const reuseTask = (task: VideoTask) => {
    if (form.reuseTask(task, tasks.list.items)) writePrompt()
  }

  const sections = ({ items, defaultModelIds }: ModelList) => {
    const videoModels = items.filter(isVideoModel)
    return (
      <>
        <WorksSection works={works} onCreate={writePrompt} />
        <TasksSection
          tasks={tasks}
          isShown={page.shownTab === 'tasks'}
          reuseDisabled={submission.busy || videoModels.length === 0}
          onReuse={reuseTask}
          dubbingModels={items.filter(isDubbingModel)}
          suggestedLines={lines}
          onWallet={setWallet}
        />
        <section className="qc-vs-create">
          <ModeSwitch mode={mode} userId={userId} onChange={setMode} />
          {mode === 'factory' ? (
            <LazyPart
              source={VIDEO_FACTORY}
              fallback={<Skeleton height={320} />}
              chatModels={items.filter(isStoryModel)}
              videoModels={videoModels}
              defaultVideoModelId={defaultModelIds.video}
              wallet={wallet}
              userId={userId}
              onWallet={setWallet}
              onSeriesCreated={tasks.addSeries}
              onShotAccepted={(task, line) => {
                addLine(task.id, line)
                acceptTask(task)
              }}
              onBatchDone={() => page.select('tasks')}
            />
          ) : (
            <SingleShot
              form={form}
              submission={submission}
              models={videoModels}
              wallet={wallet}
              samples={samples}
              promptField={promptField}
              focusPrompt={focusPrompt}
            />
          )}
        </section>
      </>
    )
  }
  return (
    <div ref={studio} className="qc-vidstudio" data-tab={page.tab}>
      <StudioTabs
        tab={page.shownTab}
        isWide={page.isWide}
        hasNewWorks={hasNewWorks}
        runningCount={tasks.runningCount}
        onChange={page.select}
      />
      <Loaded state={models} skeleton={<LoadingBars />}>
        {sections}
      </Loaded>
    </div>
  )
}

/** Another part of the page begins at its top, also when the end of a long form or a notice led there. */
function useStartOfTab(tab: StudioTab) {
  const studio = useRef<HTMLDivElement>(null)
  const lastTab = useRef(tab)
  useEffect(() => {
    if (lastTab.current === tab) return
    lastTab.current = tab
    studio.current?.firstElementChild?.scrollIntoView?.({ block: 'nearest' })
  }, [tab])
  return studio
}

function LoadingBars(): ReactNode {
  const { t } = useI18n()
  return (
    <div className="qc-stack" role="status" aria-label={t('加载中')}>
      <Skeleton height={44} radius={12} />
      <Skeleton height={120} radius={12} />
      <Skeleton height={44} radius={12} />
    </div>
  )
}

type StudioMode = 'single' | 'factory'

interface ModeSwitchProps {
  readonly mode: StudioMode
  readonly userId: string
  readonly onChange: (mode: StudioMode) => void
}

// Words on a line, not segments: the guide looks for the first segments of the form.
function ModeSwitch({ mode, userId, onChange }: ModeSwitchProps) {
  const { t } = useI18n()
  const change = (next: StudioMode) => {
    if (next === 'factory') dismissFeatureSpotlight('video-factory', userId)
    onChange(next)
  }
  return (
    <TabLine
      label={t('创作模式')}
      options={[
        { value: 'single', label: t('单镜头') },
        { value: 'factory', label: t('视频工厂'), mark: <SpotlightDot feature="video-factory" /> },
      ]}
      value={mode}
      onChange={change}
    />
  )
}
