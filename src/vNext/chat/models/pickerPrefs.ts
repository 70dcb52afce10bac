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

const withOrWithout = (list: readonly string[], entry: string): string[] =>
  list.includes(entry) ? list.filter(other => other !== entry) : [...list, entry]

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
      const next = withOrWithout(favorites, modelId)
      setFavorites(next)
      deviceStorage.setJson(favoriteModelsPrefKey(userId), next)
    },
    rememberPick(modelId: string) {
      if (!userId) return
      const next = pushRecentId(recents, modelId)
      setRecents(next)
      deviceStorage.setJson(recentModelsPrefKey(userId), next)
    },
    toggleCollapsed(section: string) {
      const next = withOrWithout(collapsed, section)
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
