// Which price groups an account may use: shown, chosen and saved.
export { GroupBindingDialog } from './GroupBindingDialog'
export { bindableGroups } from './groupBinding'
export { ModelGroupChecklist } from './ModelGroupChecklist'
export { ModelGroupNames } from './ModelGroupNames'
