import { ChatScreen } from './ChatScreen'

/** The chat as the tavern shows it. */
export const TavernScreen = () => <ChatScreen mode="tavern" />
