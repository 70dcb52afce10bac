export {
  DIVINATION_KINDS,
  type DivinationKindMeta,
  divinationKindMeta,
  divinationWorld,
} from './divination/kinds'
export { type DivinationState, useDivinationSnapshot } from './divination/useDivinationSnapshot'
