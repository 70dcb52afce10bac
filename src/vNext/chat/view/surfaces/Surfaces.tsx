import { ChatSurfaces } from './ChatSurfaces'
import { MessageSurfaces } from './MessageSurfaces'

export function Surfaces() {
  return (
    <>
      <ChatSurfaces />
      <MessageSurfaces />
    </>
  )
}
