import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useToast } from '../../shell/kit/ui'
import type { Factory } from './createFactory'
import { factoryPlaceOf } from './factoryDesk'
import type { VideoFactoryProps } from './factoryProps'

/** The factory of the signed-in user, as it was left. `form` is its outermost element. */
export function useFactory(props: VideoFactoryProps, form: RefObject<HTMLElement | null>): Factory {
  const { userId, chatModels, videoModels, defaultVideoModelId } = props
  const api = useApi()
  const say = useToast()
  const { store: session } = useSession()
  /** Stays where it is when the user turns to single shots, and goes with the page. */
  const section = useRef<Element | null>(null)
  const host = useLatest({
    ...props,
    api: api.videos,
    say,
    isSignedIn: () => session.getUser()?.id === userId,
    isPageOpen: () => section.current?.isConnected === true,
  })
  const [place] = useState(() =>
    factoryPlaceOf(api, userId, host, { chatModels, videoModels, defaultVideoModelId }),
  )
  const { factory } = place
  useLayoutEffect(() => {
    section.current = form.current?.parentElement ?? null
    return place.open(host)
  }, [place, host, form])
  useLayoutEffect(
    () => factory.setModels({ chatModels, videoModels, defaultVideoModelId }),
    [factory, chatModels, videoModels, defaultVideoModelId],
  )
  return factory
}
