// The studios tell what the user made last, so that a new chat suggests more of it.
export { setCreationHabit } from './rules/suggestions'
