/*
 * Fills an empty chat with ways to begin: module cards, a strip of scenes and suggested prompts.
 * Scenes and suggestions come from the chat state, with built-in prompts standing in when no
 * suggestions are there. Picking a scene only changes the active scene in that state, whereas
 * pressing a suggestion acts at once, through the composer or, for image and video, through the
 * chat actions. The strip is drawn only in the plain chat stage.
 */
import { ArrowUpRight, ChevronRight, Compass, PenLine } from 'lucide-react'
import type { Preset, SuggestionChip } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { AppLogo, Button, classes, ImageModuleIcon, River, VideoModuleIcon } from '../../shell/kit/ui'
import { useComposer } from '../composer/composerContext'
import { ModuleCards } from '../list/ModuleEntries'
import { STARTER_PROMPTS } from '../rules/chatDefaults'
import { presetText } from '../rules/presetText'
import { useChat, useChatActions } from '../state/chatState'
import './startScreen.css'
import { useStory } from './story/useStory'

/**
 * Caps the cards, not the choice. Of 12 scenes, 8 get a card and the closing button leads to the
 * rest; an active scene beyond the eighth has no card but is still named in the heading.
 */
const SHOWN_SCENES = 8

/** A new chat: the river, the slogan, then ways to begin. */
export function StartScreen({ hideModules }: { readonly hideModules: boolean }) {
  const { t } = useI18n()
  const { replayTutorial } = useChatActions()
  const { stage } = useStory()
  return (
    <div className="qc-start">
      <div className="qc-start-mark">
        <River bare />
        <AppLogo size={44} />
        <Slogan text={t('川流不息 · 对答如流')} />
        <p>{t('同一个账号与余额，可随时切换不同模型')}</p>
      </div>
      {!hideModules && <ModuleCards origin="chat" />}
      {stage === 'chat' && <SceneStrip />}
      <Suggestions />
      <Button small variant="text" onClick={replayTutorial}>
        {t('新手教程')}
      </Button>
    </div>
  )
}

/** Two phrases; where each takes a line of its own, the dot between them goes. */
function Slogan({ text }: { readonly text: string }) {
  // Splits after translation, so a translated slogan must keep the dot with a space on each side.
  // Without it, the whole text lands in the first span and the second part is left out.
  const [first, second] = text.split(' · ')
  return (
    <h1>
      <span>{first}</span>
      {second && (
        <>
          <i> · </i>
          <span>{second}</span>
        </>
      )}
    </h1>
  )
}

function SceneStrip() {
  const { t } = useI18n()
  const scenes = useChat(state => state.scenes)
  const active = useChat(state => state.activeScene)
  const { pickScene, openScenes } = useChatActions()
  // No scenes, no strip: the heading and the button to all scenes go too.
  if (scenes.length === 0) return null
  return (
    <section className="qc-start-scenes" aria-label={t('换个场景')}>
      <h2 className="qc-section-title">
        {active ? t('已选场景：{name}', { name: presetText(active, active.name) }) : t('换个场景')}
        {active ? (
          <button type="button" className="qc-more" onClick={() => pickScene(null)}>
            {t('取消')}
          </button>
        ) : (
          <button type="button" className="qc-more" onClick={() => openScenes('scene')}>
            {t('全部')}
            <ChevronRight size={14} className="qc-icon" />
          </button>
        )}
      </h2>
      <div className="qc-scenes">
        {scenes.slice(0, SHOWN_SCENES).map(scene => (
          <SceneCard key={scene.id} scene={scene} isActive={scene.id === active?.id} />
        ))}
        <button type="button" className="qc-scene" onClick={() => openScenes('scene')}>
          <b>{t('更多')}</b>
          <small>{t('全部场景与自建')}</small>
        </button>
      </div>
    </section>
  )
}

/** The strip is wider than a phone: a scene picked elsewhere comes into sight. */
const bringIntoSight = (card: HTMLElement | null) =>
  card?.scrollIntoView({ block: 'nearest', inline: 'nearest' })

/**
 * The card works as a toggle: pressing the active one picks null, the same as the cancel button in
 * the heading.
 */
function SceneCard({ scene, isActive }: { readonly scene: Preset; readonly isActive: boolean }) {
  const { pickScene } = useChatActions()
  // The ref switches from null to a function when the card becomes active, and React then calls it
  // with the element. That function is defined once outside the component, so later renders keep
  // the same ref and do not scroll again.
  return (
    <button
      ref={isActive ? bringIntoSight : null}
      type="button"
      className={classes('qc-scene', isActive && 'is-active')}
      aria-pressed={isActive}
      onClick={() => pickScene(isActive ? null : scene)}
    >
      <b>{presetText(scene, scene.name)}</b>
      {scene.intro && <small>{presetText(scene, scene.intro)}</small>}
    </button>
  )
}

/**
 * Checked against the chip categories, so a new category without an icon fails to compile instead
 * of drawing nothing.
 */
const SUGGESTION_ICONS = {
  chat: <Compass size={17} className="qc-icon" />,
  write: <PenLine size={17} className="qc-icon" />,
  image: <ImageModuleIcon size={17} />,
  video: <VideoModuleIcon size={17} />,
} as const satisfies Record<SuggestionChip['category'], unknown>

/**
 * The text doubles as the id and so as the React key, which means the starter prompts must differ
 * from one another. They stay untranslated here and are translated when drawn or pressed, so a
 * change of language reaches them.
 */
const STARTER_CHIPS = STARTER_PROMPTS.map(
  (text): SuggestionChip => ({ id: text, text, prompt: text, category: 'chat' }),
)

function Suggestions() {
  const { t } = useI18n()
  const composer = useComposer()
  const { mediaSuggestion } = useChatActions()
  const suggested = useChat(state => state.suggestions)
  // All or nothing: a single suggestion from the state replaces the whole starter set.
  const chips = suggested.length > 0 ? suggested : STARTER_CHIPS

  // The prompt is translated before the branch, so both ways get the wording of the current
  // language. An image or video chip goes to mediaSuggestion as a whole, with its category; the
  // others are submitted as plain text without waiting for the result.
  const press = (chip: SuggestionChip) => {
    const prompt = t(chip.prompt)
    if (chip.category === 'image' || chip.category === 'video') mediaSuggestion({ ...chip, prompt })
    else void composer.submit(prompt)
  }
  return (
    <div className="qc-asks">
      {chips.map(chip => (
        <button key={chip.id} type="button" className="qc-ask" onClick={() => press(chip)}>
          {SUGGESTION_ICONS[chip.category]}
          {t(chip.text)}
          <ArrowUpRight size={15} className="qc-icon" />
        </button>
      ))}
    </div>
  )
}
