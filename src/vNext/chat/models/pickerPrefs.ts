import { useState } from 'react'
import { useSession } from '../../core/contexts'
import { favoriteModelsPrefKey, recentModelsPrefKey } from '../../core/storage/keys'
import { deviceStorage } from '../../core/storage/safe'
import { readTextList } from '../state/textList'
import { pushRecentId } from './pickerRules'

const MODEL_PICKER_TAB_KEY = 'qc.vnext.model.pickerTab'
const MODEL_PICKER_COLLAPSED_KEY = 'qc.vnext.model.pickerCollapsed'
const MODEL_SHOW_RAW_KEY = 'qc.vnext.model.showRaw'

export type PickerTab = 'all' | 'fav'

/** As other tabs have left it since; where the device keeps nothing, as it is shown. */
const latest = (key: string, shown: readonly string[]): readonly string[] =>
  deviceStorage.get(key) === null ? shown : readTextList(key)

function toggled(key: string, shown: readonly string[], entry: string): string[] {
  const others = latest(key, shown).filter(other => other !== entry)
  return shown.includes(entry) ? others : [...others, entry]
}

/** What the picker keeps on the device: read once, written at every change. */
export function usePickerPrefs() {
  const userId = useSession().user?.id
  const [favorites, setFavorites] = useState(() =>
    userId ? readTextList(favoriteModelsPrefKey(userId)) : [],
  )
  const [recents, setRecents] = useState(() => (userId ? readTextList(recentModelsPrefKey(userId)) : []))
  const [collapsed, setCollapsed] = useState(() => readTextList(MODEL_PICKER_COLLAPSED_KEY))
  const [showsIds, setShowsIds] = useState(() => deviceStorage.get(MODEL_SHOW_RAW_KEY) === '1')
  const [tab, setTab] = useState<PickerTab>(() =>
    deviceStorage.get(MODEL_PICKER_TAB_KEY) === 'fav' && favorites.length > 0 ? 'fav' : 'all',
  )

  return {
    favorites,
    recents,
    collapsed,
    showsIds,
    tab,
    toggleFavorite(modelId: string) {
      if (!userId) return
      const key = favoriteModelsPrefKey(userId)
      const next = toggled(key, favorites, modelId)
      setFavorites(next)
      deviceStorage.setJson(key, next)
    },
    rememberPick(modelId: string) {
      if (!userId) return
      const key = recentModelsPrefKey(userId)
      const next = pushRecentId(latest(key, recents), modelId)
      setRecents(next)
      deviceStorage.setJson(key, next)
    },
    toggleCollapsed(section: string) {
      const next = toggled(MODEL_PICKER_COLLAPSED_KEY, collapsed, section)
      setCollapsed(next)
      deviceStorage.setJson(MODEL_PICKER_COLLAPSED_KEY, next)
    },
    toggleIds() {
      setShowsIds(!showsIds)
      deviceStorage.set(MODEL_SHOW_RAW_KEY, showsIds ? '0' : '1')
    },
    chooseTab(next: PickerTab) {
      setTab(next)
      deviceStorage.set(MODEL_PICKER_TAB_KEY, next)
    },
  }
}

export type PickerPrefs = ReturnType<typeof usePickerPrefs>
