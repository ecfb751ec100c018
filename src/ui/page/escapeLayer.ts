/** What a layer is: a bottom panel closes before the screen that it stands on. */
export type EscapeKind = 'screen' | 'panel'

/** Offers a close action to a browser's Escape key, and a panel's to its Back; phones ask elsewhere. */
export function useEscapeLayer(
  _onClose: () => void,
  _active: boolean,
  _kind: EscapeKind = 'screen',
): void {}
