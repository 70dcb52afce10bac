export { CheckinSheet } from './checkin/CheckinSheet'
