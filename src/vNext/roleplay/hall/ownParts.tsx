import type { ComponentProps } from 'react'
import { createNetworkError } from '../../core/errors'
import { ErrorState } from '../../shell/kit/ui'
import { LazyPart, lazyPart } from '../../shell/kit/ui/LazyPart'
import { LazyPartOffline } from '../../shell/kit/ui/LazyPartOffline'
import type { CharacterEditorSheet as Editor } from '../own/CharacterEditorSheet'
import type { MyCharactersPanel as Characters } from '../own/MyCharactersPanel'
import type { ScriptUploadSheet as Upload } from '../own/ScriptUploadSheet'
import type { WorldBookSheet as WorldBook } from '../own/WorldBookSheet'
import { HallSpinner } from './RoleplayPageFrame'

// Most visitors come to read: what one writes oneself loads when it is asked for.
const characters = lazyPart(() => import('../own/MyCharactersPanel'), 'MyCharactersPanel')
const editor = lazyPart(() => import('../own/CharacterEditorSheet'), 'CharacterEditorSheet')
const upload = lazyPart(() => import('../own/ScriptUploadSheet'), 'ScriptUploadSheet')
const worldBook = lazyPart(() => import('../own/WorldBookSheet'), 'WorldBookSheet')

const offline = (retry: () => void) => <LazyPartOffline onRetry={retry} />

export const MyCharactersPanel = (props: ComponentProps<typeof Characters>) => (
  <LazyPart
    source={characters}
    fallback={<HallSpinner />}
    offline={retry => (
      <ErrorState
        error={createNetworkError()}
        onRetry={() => {
          retry()
          props.state.reload()
        }}
      />
    )}
    {...props}
  />
)

export const CharacterEditorSheet = (props: ComponentProps<typeof Editor>) => (
  <LazyPart source={editor} offline={offline} {...props} />
)

export const ScriptUploadSheet = (props: ComponentProps<typeof Upload>) => (
  <LazyPart source={upload} offline={offline} {...props} />
)

export const WorldBookSheet = (props: ComponentProps<typeof WorldBook>) => (
  <LazyPart source={worldBook} offline={offline} {...props} />
)
