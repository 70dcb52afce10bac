import { Search, Trophy } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { Model } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { modelVendorGroup } from '../../shell/kit/models/modelKinds'
import { routeHref } from '../../shell/kit/routing/route'
import {
  buttonClass,
  Choice,
  classes,
  SegmentedControl,
  Sheet,
  TermHint,
  TextInput,
} from '../../shell/kit/ui'
import { useChat, useChatActions } from '../state/chatState'
import { GroupBar } from './GroupBar'
import { ModelSections } from './ModelSections'
import './modelPicker.css'
import { ModelPickerRow } from './ModelPickerRow'
import { type PickerPrefs, usePickerPrefs } from './pickerPrefs'
import { recentModels, searchModels } from './pickerRules'

interface ModelPickerSheetProps {
  readonly open: boolean
  readonly onClose: () => void
  /** What the conversation may use. */
  readonly models: readonly Model[]
}

/** Chooses the model that answers, and the price group that bills it. */
export function ModelPickerSheet(props: ModelPickerSheetProps) {
  // Favourites and recent models belong to one user.
  return <UserModelPicker key={useSession().user?.id} {...props} />
}

function UserModelPicker({ open, onClose, models }: ModelPickerSheetProps) {
  const { t } = useI18n()
  const prefs = usePickerPrefs()
  /** The model whose section the user folded away although it answers here. */
  const [foldedModelId, setFoldedModelId] = useState<string | null>(null)
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('选择模型')}
      headerExtra={
        <a
          className={classes(buttonClass({ variant: 'text', small: true }), 'qc-mp-board')}
          aria-label={t('模型榜单')}
          href={routeHref('/leaderboard', { from: 'chat' })}
          onClick={onClose}
        >
          <Trophy size={15} className="qc-icon" />
          <span>{t('模型榜单')}</span>
        </a>
      }
      footnote={t('价格为平台公开价，按实际用量结算，费用以服务端账单为准')}
    >
      <Picker
        models={models}
        prefs={prefs}
        foldedModelId={foldedModelId}
        onFoldActive={setFoldedModelId}
        onClose={onClose}
      />
    </Sheet>
  )
}

interface PickerProps {
  readonly models: readonly Model[]
  readonly prefs: PickerPrefs
  readonly foldedModelId: string | null
  readonly onFoldActive: (modelId: string | null) => void
  readonly onClose: () => void
}

/** Lives while the sheet is open, and so does what was searched for. */
function Picker({ models, prefs, foldedModelId, onFoldActive, onClose }: PickerProps) {
  const { t } = useI18n()
  const activeModelId = useChat(state => state.activeModelId)
  const { pickModel } = useChatActions()
  const [query, setQuery] = useState('')
  const active = activeModelId === foldedModelId ? undefined : models.find(({ id }) => id === activeModelId)
  const list = useRef<HTMLDivElement>(null)
  useScrollToActive(list)

  const pick = (modelId: string) => {
    prefs.rememberPick(modelId)
    pickModel(modelId)
    onClose()
  }
  const row = (model: Model) => (
    <ModelPickerRow
      key={model.id}
      model={model}
      isActive={model.id === activeModelId}
      isFavorite={prefs.favorites.includes(model.id)}
      showsId={prefs.showsIds}
      onPick={() => pick(model.id)}
      onToggleFavorite={() => prefs.toggleFavorite(model.id)}
    />
  )

  const searched = query.trim()
  const matching = searchModels(models, query)
  const favorites = matching.filter(model => prefs.favorites.includes(model.id))
  const recents = prefs.tab === 'all' && !searched ? recentModels(models, prefs.recents) : []
  return (
    <>
      <div className="qc-mp-top">
        <GroupBar />
        <div className="qc-mp-bar">
          <SegmentedControl
            kind="tabs"
            className="qc-mp-tabs"
            label={t('模型列表页签')}
            options={[
              { value: 'all', label: t('全部') },
              { value: 'fav', label: t('收藏') },
            ]}
            value={prefs.tab}
            onChange={prefs.chooseTab}
          />
          <div className="qc-mp-search">
            <div className="qc-inputbox">
              <Search size={15} className="qc-icon" />
              <TextInput
                small
                value={query}
                onChange={setQuery}
                placeholder={t('搜索模型')}
                aria-label={t('搜索模型')}
              />
            </div>
            <Choice
              active={prefs.showsIds}
              aria-label={t('显示具体型号与精确牌价')}
              title={t('显示具体型号与精确牌价')}
              onClick={prefs.toggleIds}
            >
              ID
            </Choice>
            <TermHint
              label="价格与图标怎么看？"
              text={t(
                '「¥1 ≈ 写 7 万字」= 花 1 块钱，这个模型大约能写 7 万字的回答（约合半本《活着》）。「读」是它读你发过去的内容，包括这段对话之前聊过的话，所以聊得越久，每一轮读的越多、花得越多。实际按「token」这个计量单位结算，1 个汉字约等于 1～1.5 个 token，字数是估算，费用以账单为准。模型旁的小图标：💡 会深度思考、👁 能看图、🌐 能联网、🖼 能画图。「ID」开关：显示具体型号和精确牌价。',
              )}
            />
          </div>
        </div>
      </div>
      {recents.length > 0 && (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot scroll its chips sideways
        <div className="qc-mp-recent" role="group" aria-label={t('最近使用')}>
          <span>{t('最近使用')}</span>
          {recents.map(({ id, displayName }) => (
            <Choice key={id} active={id === activeModelId} onClick={() => pick(id)}>
              {displayName}
            </Choice>
          ))}
        </div>
      )}
      <div ref={list}>
        {prefs.tab === 'all' ? (
          <ModelSections
            models={matching}
            query={searched}
            prefs={prefs}
            shown={active ? modelVendorGroup(active) : null}
            onFoldShown={() => onFoldActive(activeModelId)}
            renderRow={row}
          />
        ) : (
          <>
            {favorites.map(row)}
            {favorites.length === 0 && (
              <p className="qc-mp-empty" role="status">
                {searched
                  ? t('收藏里没有匹配「{query}」的模型', { query: searched })
                  : t('点行尾 ☆ 收藏常用模型，集中在这里快速切换')}
              </p>
            )}
          </>
        )}
      </div>
    </>
  )
}

const SCROLL_DELAY_MS = 30

/** Brings the active model into sight once the sheet has its height. */
function useScrollToActive(list: React.RefObject<HTMLElement | null>) {
  useEffect(() => {
    const timer = setTimeout(() => {
      list.current?.querySelector('.is-selected')?.scrollIntoView({ block: 'nearest' })
    }, SCROLL_DELAY_MS)
    return () => clearTimeout(timer)
  }, [list])
}
