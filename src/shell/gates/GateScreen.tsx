import { ReportUnsubscribePage } from '../pages/ReportUnsubscribePage'
import { ResetPasswordPage } from '../pages/ResetPasswordPage'
import type { Gate } from './bootGate'
import { ConsentScreen } from './ConsentScreen'
import {
  AccountDeletedScreen,
  BootstrapError,
  LoadingScreen,
  NoSpaceScreen,
  OwnerUnknownWall,
} from './gates'
import {
  DataClearedScreen,
  ErasingScreen,
  LocalDbWipeFailedScreen,
  OtherTabScreen,
  WebBlockedScreen,
  WebOfflineScreen,
} from './webGates'

/** Draws a gate; `onRetry` starts the app anew. */
export function GateScreen({ gate, onRetry }: { gate: Gate; onRetry: () => void }) {
  switch (gate) {
    case 'reset-password':
      return <ResetPasswordPage />
    case 'report-unsubscribe':
      return <ReportUnsubscribePage />
    case 'wipe-failed':
      return <LocalDbWipeFailedScreen />
    case 'erasing':
      return <ErasingScreen />
    case 'data-cleared':
      return <DataClearedScreen />
    case 'loading':
      return <LoadingScreen />
    case 'account-deleted':
      return <AccountDeletedScreen onDone={onRetry} />
    case 'error':
      return <BootstrapError onRetry={onRetry} />
    case 'no-space':
      return <NoSpaceScreen onRetry={onRetry} />
    case 'offline':
      return <WebOfflineScreen onRetry={onRetry} />
    case 'owner-unknown':
      return <OwnerUnknownWall onRetry={onRetry} />
    case 'old-tab':
    case 'other-tab':
      return <OtherTabScreen reason={gate} onTurn={onRetry} />
    case 'unsupported':
    case 'no-place':
      return <WebBlockedScreen reason={gate} />
    case 'consent':
      return <ConsentScreen />
  }
}
