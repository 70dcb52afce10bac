import { useEffect, useState } from 'react'
import { useApi, useMockScenario, useSession } from '../core/contexts'
import type { ChatMode } from '../core/storage/keys'
import { routeHref } from '../shell/routing/route'
import { useToast } from '../shell/ui'
import { LazyPart, lazyPart } from '../shell/ui/LazyPart'
import { browserClock, onPageReturn } from './controller/browserEnvironment'
import { ChatContext, useChat } from './controller/chatState'
import { createChatController } from './controller/createChatController'
import { ChatView } from './view/ChatView'

/** The chat, or in tavern mode the role-play, of whoever is signed in. */
export function ChatScreen({ mode = 'chat' }: { mode?: ChatMode }) {
  const { user } = useSession()
  return user && <UserChat key={`${user.id} ${mode}`} userId={user.id} mode={mode} />
}

function UserChat({ userId, mode }: { userId: string; mode: ChatMode }) {
  const api = useApi()
  const { store: session } = useSession()
  const toast = useToast()
  const scenario = useMockScenario()
  const [chat] = useState(() =>
    createChatController({
      api,
      userId,
      mode,
      clock: browserClock,
      toast,
      openPage(path, { query, withoutScenario = false } = {}) {
        const hash = routeHref(path, withoutScenario ? null : scenario)
        window.location.hash = query ? `${hash}${hash.includes('?') ? '&' : '?'}${query}` : hash
      },
      isSignedIn: () => session.getUser()?.id === userId,
      onReturn: onPageReturn,
    }),
  )
  useEffect(() => chat.start(), [chat])

  return (
    <ChatContext value={chat}>
      <ChatView />
      <PickedCommand />
    </ChatContext>
  )
}

const CommandForm = lazyPart(() => import('./composer/CommandForm'), 'CommandForm')

/** Only someone who picked a command on the scenes page needs the form. */
function PickedCommand() {
  const isPicked = useChat(state => state.commandToFill !== null)
  const [wasPicked, setWasPicked] = useState(isPicked)
  if (isPicked && !wasPicked) setWasPicked(true)
  return wasPicked && <LazyPart source={CommandForm} />
}
