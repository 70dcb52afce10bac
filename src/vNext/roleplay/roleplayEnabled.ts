import { useRoleplayStatus } from './roleplayStatus'

/** False until the backend has said that role-play is open to this user. */
export const useRoleplayEnabled = (): boolean => useRoleplayStatus().enabled
