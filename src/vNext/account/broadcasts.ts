// How announcements and notices look, wherever they are shown.

export { BroadcastImage } from './inbox/BroadcastImage'
export { LinkifiedText } from './inbox/LinkifiedText'
