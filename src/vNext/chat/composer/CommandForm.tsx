import { useChat, useChatActions } from '../state/chatState'
import { QuickCommandSheet } from './QuickCommandSheet'

/** Asks for the values of a command that was picked on the scenes page. */
export function CommandForm() {
  const command = useChat(state => state.commandToFill)
  const commands = useChat(state => state.commands)
  const { fillCommand, dropCommand } = useChatActions()
  return (
    <QuickCommandSheet
      open={command !== null}
      mode="insert"
      commands={commands}
      initialCommand={command}
      onClose={dropCommand}
      onPick={fillCommand}
    />
  )
}
