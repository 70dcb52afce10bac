export { divinationWorld } from './divination/kinds'
export { type DivinationState, useDivinationSnapshot } from './divination/useDivinationSnapshot'
