export {
  allowCanGrantCrash,
  chooseConsent,
  consentScreenNeeded,
  crashReportsOn,
  loadTelemetryConsent,
  saveConsentChoice,
  type TelemetryConsent,
  telemetryConsent,
} from './consent'
export { noteRoute, reportRenderError, resetTelemetry, startTelemetry, track } from './controller'
