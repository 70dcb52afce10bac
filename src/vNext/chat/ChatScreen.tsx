import { useEffect, useState } from 'react'
import { useApi, useSession } from '../core/contexts'
import { IS_DEMO } from '../core/settings'
import type { ChatMode } from '../core/storage/keys'
import { navigateTo, replaceRoute } from '../shell/kit/routing/route'
import { useToast } from '../shell/kit/ui'
import { LazyPart, lazyPart } from '../shell/kit/ui/LazyPart'
import { LazyPartOffline } from '../shell/kit/ui/LazyPartOffline'
import { browserClock, onPageReturn } from './controller/browserEnvironment'
import { createChatController } from './controller/createChatController'
import { ANSWER_PATIENCE_MS } from './rules/askedTurns'
import { ChatContext, useChat } from './state/chatState'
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
  const [chat] = useState(() =>
    createChatController({
      api,
      userId,
      mode,
      clock: browserClock,
      toast,
      // The demo answers nobody who has left.
      answerPatienceMs: IS_DEMO ? 0 : ANSWER_PATIENCE_MS,
      // A tavern without a story leads on to the hall, and is no place to come back to.
      openPage: mode === 'tavern' ? replaceRoute : navigateTo,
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
  return wasPicked && <LazyPart source={CommandForm} offline={retry => <LazyPartOffline onRetry={retry} />} />
}
