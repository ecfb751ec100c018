export { ensurePushChannels, PUSH_CHANNEL_IMPORTANCE } from './channels'
export {
  clearDevicePush,
  enablePush,
  type RegistrationResult,
  registerPushDevice,
  releasePushDevice,
} from './device'
export { loadNotifications, pushSupported } from './facility'
export { declinePushOffer, type PushOfferReason, shouldOfferPush } from './offers'
export { type PushPermission, pushPermission, refreshPushPermission } from './permission'
export { loadPushPreferences, savePushPreferences } from './preferences'
export { startPush } from './start'
export { PUSH_HOME, PUSH_SIGN_IN, pushDataUrl, pushHref } from './targets'
