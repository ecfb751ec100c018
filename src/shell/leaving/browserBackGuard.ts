import type { LeaveGuard } from './leaveGuard'

/** Guards a form against the browser's own ways out; on the phone the router tells of all. */
export function useBrowserBackGuard(_guard: LeaveGuard, _unsaved: boolean): void {}
