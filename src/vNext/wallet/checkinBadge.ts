export { CheckinBadge } from './checkin/CheckinBadge'
